import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import styles from './drama_skeleton.module.css';

/** Cards in pairs that are on their way. */
export const DramaCardsSkeleton = ({ pairs = 2 }: { pairs?: number }) => (
  <Skeleton className={styles.pairs}>
    {Array.from({ length: pairs * 2 }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <div key={at}>
        <i className={styles.poster} />
        <SkeletonLoader width={96} height={14} />
        <SkeletonLoader width={130} height={12} />
        <SkeletonLoader width={80} height={12} />
      </div>
    ))}
  </Skeleton>
);

/** Rows with a poster that are on their way. */
export const DramaRowsSkeleton = () => (
  <Skeleton className={styles.rows}>
    {Array.from({ length: 7 }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <div key={at}>
        <SkeletonLoader width={78} height={104} radius={8} />
        <div>
          <SkeletonLoader width={110} height={14} />
          <SkeletonLoader width={72} height={12} />
          <SkeletonLoader width={150} height={22} radius={11} />
        </div>
      </div>
    ))}
  </Skeleton>
);
