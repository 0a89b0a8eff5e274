import { navigator } from '@/core/router/navigator';
import { Spinner } from '../widgets/spinner';
import styles from './loading_dialog.module.css';

const LoadingDialog = ({ text }: { text: string }) => (
  <div className={styles.box} role="status">
    <Spinner size={34} brand />
    {text}
  </div>
);

/** Work that is over by then shows nothing, so that nothing flashes. */
const showsAfter = 400;

/** Lies over everything while the work runs, and goes with it, however it ends. */
export async function runWithLoading<T>(text: string, work: () => Promise<T>): Promise<T> {
  const view = () => <LoadingDialog text={text} />;
  const dialog = navigator.open({ kind: 'dialog', name: 'loading', dismissible: false, showsAfter, view });
  try {
    return await work();
  } finally {
    dialog.close();
  }
}
