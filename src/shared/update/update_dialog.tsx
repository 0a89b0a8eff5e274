/*
 * Shows a new version in a dialog and leads the person through its installation. Each card holds
 * one `UpdateController`; its step decides the header, the text and the button's label, and the
 * button does nothing but call `act()`. What a tap does is therefore decided in the controller,
 * and the labels here have to agree with it.
 */
import { Check, TriangleAlert } from 'lucide-react';
import { type CSSProperties, type ReactNode, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { LottieView } from '@/kit/animation/lottie_view';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { type Update, UpdateController, type UpdateState } from './update_controller';
import styles from './update_dialog.module.css';

export const UpdateDialog = {
  /** Offers a version that cannot be declined: nothing closes the dialog. */
  show(update: Update): void {
    navigator.open({
      kind: 'dialog',
      name: 'update',
      dismissible: false,
      view: () => <UpdateCard update={update} />,
    });
  },
};

const byHand = '若未能成功安装，请点击下方的"手动下载更新包"通过系统浏览器下载并手动安装更新';

/**
 * The steps left out, `started`, `failed` and `refused`, get the label for loading by hand. They
 * are the ones in which `act()` opens the browser, so a change there needs one here.
 */
const actions: Partial<Record<UpdateState['step'], string>> = {
  offered: '立即更新',
  loading: '后台更新',
  foreign: '重新下载',
};

function UpdateCard({ update }: { update: Update }) {
  // Made once per mounted card; a new one at each render would fall back to `offered` and lose the
  // download.
  const [controller] = useState(() => new UpdateController(update));
  const { step, message, progress } = useStore(controller);
  // In these steps the message says nothing of use: it is empty, or still the one of an earlier
  // `foreign` package. The hint about loading by hand takes its place.
  const isOver = step === 'started' || step === 'refused';
  return (
    <section className={styles.card} style={{ '--done': progress } as CSSProperties} data-step={step}>
      <DialogBody className={styles.body}>
        {step === 'offered' && <Offered version={update.version} />}
        {step === 'loading' && <Loading progress={progress} />}
        {step === 'started' && <Result title="已尝试安装更新" icon={<Icon of={Check} size={28} />} />}
        {(step === 'failed' || step === 'refused' || step === 'foreign') && (
          <Result title="更新失败" warns icon={<Icon of={TriangleAlert} size={28} />} />
        )}
        {step === 'loading' ? (
          <i className={styles.bar} />
        ) : (
          <p className={step === 'offered' ? styles.log : styles.hint}>{isOver ? byHand : message || update.log}</p>
        )}
      </DialogBody>
      <Button wide className={styles.action} onClick={() => void controller.act()}>
        {actions[step] ?? '手动下载更新包'}
      </Button>
    </section>
  );
}

const Offered = ({ version }: { version: string }) => (
  <header className={styles.offered}>
    <LottieView src="/asset/update.json" height={120} />
    <h3>发现新版本</h3>
    <span className={styles.version}>v{version}</span>
  </header>
);

/**
 * Expects a progress from 0 to 1: 0.256 is shown as 26%.
 */
const Loading = ({ progress }: { progress: number }) => (
  <header>
    <span className={styles.ring} role="status">
      {Math.round(progress * 100)}%
    </span>
    <h3>正在下载更新</h3>
    <small>请耐心等待...</small>
  </header>
);

const Result = ({ title, icon, warns }: { title: string; icon: ReactNode; warns?: boolean }) => (
  <header>
    <span className={`${styles.sign} ${warns ? styles.warning : ''}`}>{icon}</span>
    <h3>{title}</h3>
  </header>
);
