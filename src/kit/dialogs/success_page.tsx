/*
 * Draws an animation, a title, a text and up to two buttons from the route's arguments, with
 * fallback words for title and text. The cross and a button without a callback share one way out.
 * A callback replaces that way and gets the page's entry, so leaving the page is then up to the
 * callback.
 */
import { type Entry, navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { LottieView } from '../animation/lottie_view';
import { BackButton } from '../widgets/back_button';
import { Button } from '../widgets/button';
import styles from './success_page.module.css';

/** Says that something has worked. Whoever opens it brings the words and what the buttons do. */
export function SuccessPage({ args }: RouteProps<'/success'>) {
  const entry = useEntry();
  // Where nothing can be popped, the page gives its place to the index instead of closing.
  const close = () => (navigator.canPop ? entry.close() : entry.replace('/index'));
  const action = (callback?: (page: Entry) => void) => (callback ? () => callback(entry) : close);
  const buttons = [
    { label: args?.cancelText, look: 'line' as const, run: action(args?.cancelCallback) },
    { label: args?.okText, look: 'main' as const, run: action(args?.okCallback) },
  ];
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <BackButton cross onClick={close} />
      </header>
      <LottieView src="/asset/uploadsuccess.json" height={200} loop={false} />
      <h1>{args?.title ?? '成功'}</h1>
      <p>{args?.content ?? '操作成功'}</p>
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
