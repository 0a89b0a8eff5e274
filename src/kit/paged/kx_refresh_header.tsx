import { Spinner } from '../widgets/spinner';
import styles from './refresh_list.module.css';

/** The band over a list: a spinner while it is refreshed and for a moment after, nothing otherwise. */
export const KxRefreshHeader = ({ active }: { active: boolean }) => (
  <div className={styles.header} role="status" aria-label={active ? '刷新中' : undefined}>
    {active && <Spinner brand />}
  </div>
);
