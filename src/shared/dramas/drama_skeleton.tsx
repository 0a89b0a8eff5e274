import { SkeletonLoader } from '@/kit/widgets/skeleton';
import styles from './drama_skeleton.module.css';

/** What stands for a card of a drama. */
export const DramaCardSoon = () => (
  <div className={styles.card}>
    <i className={styles.poster} />
    <SkeletonLoader width={96} height={14} />
    <SkeletonLoader width={130} height={12} />
    <SkeletonLoader width={80} height={12} />
  </div>
);

/** What stands for a row with a poster. */
export const DramaRowSoon = () => (
  <div className={styles.row}>
    <SkeletonLoader width={78} height={104} radius={8} />
    <div>
      <SkeletonLoader width={110} height={14} />
      <SkeletonLoader width={72} height={12} />
      <SkeletonLoader width={150} height={22} radius={11} />
    </div>
  </div>
);
