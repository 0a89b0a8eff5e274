import type { ReactNode } from 'react';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import styles from './role_grid.module.css';

/** What lists of roles have in common: two columns of pictures that are 3 wide and 4 high, with 62 for the words. */
export const roleGrid: { columns: number; estimate: number; rowsClassName: string; loading: ReactNode } = {
  columns: 2,
  estimate: 295,
  rowsClassName: styles.rows!,
  loading: (
    <Skeleton className={styles.loading}>
      {[1, 2, 3, 4].map((place) => (
        <SkeletonLoader key={place} height={295} radius={16} />
      ))}
    </Skeleton>
  ),
};
