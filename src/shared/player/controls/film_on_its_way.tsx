import { Spinner } from '@/kit/widgets/spinner';
import styles from './film_on_its_way.module.css';

/** Says that a film is looked for, or waits for more of itself. */
export const FilmOnItsWay = () => (
  <div className={styles.wait} role="status" aria-label="加载中">
    <Spinner size={32} />
  </div>
);
