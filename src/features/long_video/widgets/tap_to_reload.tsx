import { EmptyView } from '@/shared/widgets/status_view';
import styles from './tap_to_reload.module.css';

/** An empty list that asks again wherever it is tapped. */
export const TapToReload = ({ text, note, onTap }: { text: string; note?: string; onTap: () => void }) => (
  <button type="button" className={styles.place} onClick={onTap}>
    <EmptyView text={text}>{note && <small className={styles.note}>{note}</small>}</EmptyView>
  </button>
);
