import { EmptyView } from '@/shared/widgets/status_view';
import styles from './tap_to_reload.module.css';

/** An empty list that asks again wherever it is tapped. */
export const TapToReload = ({ text, onTap }: { text: string; onTap: () => void }) => (
  <button type="button" className={styles.place} onClick={onTap}>
    <EmptyView text={text} />
  </button>
);
