import { navigator } from '@/core/router/navigator';
import { type PageProps, useEntry } from '@/core/router/page';
import { isObject } from '@/domain/parse';
import { LottieView } from '../animation/lottie_view';
import { BackButton } from '../widgets/back_button';
import { Button } from '../widgets/button';
import styles from './success_page.module.css';

const text = (value: unknown, fallback: string) => (value == null ? fallback : String(value));

/** Says that something has worked. Whoever opens it brings the words and what the buttons do. */
export function SuccessPage({ args }: PageProps<unknown>) {
  const entry = useEntry();
  const given = isObject(args) ? args : {};
  const close = () => (navigator.canPop ? entry.close() : entry.replace('/index'));
  const action = (value: unknown) => (typeof value === 'function' ? () => void value(entry) : close);
  const buttons = [
    { label: text(given.cancelText, ''), look: 'line' as const, run: action(given.cancelCallback) },
    { label: text(given.okText, ''), look: 'main' as const, run: action(given.okCallback) },
  ];
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <BackButton cross onClick={close} />
      </header>
      <LottieView src="/asset/uploadsuccess.json" height={200} loop={false} />
      <h1>{text(given.title, '成功')}</h1>
      <p>{text(given.content, '操作成功')}</p>
      <div className={styles.buttons}>
        {buttons.map(
          ({ label, look, run }) =>
            label && (
              <Button key={look} look={look} size="middle" onClick={run}>
                {label}
              </Button>
            ),
        )}
      </div>
    </div>
  );
}
