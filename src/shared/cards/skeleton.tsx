import type { ReactNode } from 'react';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import styles from './skeleton.module.css';

const Lines = ({ children }: { children?: ReactNode }) => (
  <div className={styles.lines}>
    {children}
    <SkeletonLoader height={14} />
    <SkeletonLoader width={110} height={10} />
  </div>
);

interface VideoCardsSkeletonProps {
  pairs?: number;
  /** Below a large one. */
  large?: boolean;
  /** Below a heading. */
  headed?: boolean;
}

/** Video cards in pairs. */
export const VideoCardsSkeleton = ({ pairs = 3, large, headed }: VideoCardsSkeletonProps) => (
  <Skeleton className={styles.pairs}>
    {headed && (
      <div className={styles.whole}>
        <SkeletonLoader width={96} height={24} />
      </div>
    )}
    {large && (
      <div className={styles.whole}>
        <Lines>
          <SkeletonLoader height={221} radius={14} />
        </Lines>
      </div>
    )}
    {Array.from({ length: pairs * 2 }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <Lines key={at}>
        <SkeletonLoader height={110.5} radius={10} />
      </Lines>
    ))}
  </Skeleton>
);

const pictures = {
  wide: { width: 144, height: 81, radius: 10 },
  half: { width: 179.5, height: 108, radius: 10 },
  face: { width: 48, height: 48, radius: 24 },
};

/** Rows with a picture at the left: a film's over a third or a half of the row, or a person's face. */
export const RowsSkeleton = ({ rows = 6, look = 'wide' }: { rows?: number; look?: keyof typeof pictures }) => (
  <Skeleton className={styles.rows}>
    {Array.from({ length: rows }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <div key={at} className={styles.line}>
        <SkeletonLoader {...pictures[look]} />
        <Lines />
      </div>
    ))}
  </Skeleton>
);

/** Posts: a person, a few lines and a picture. */
export const PostsSkeleton = ({ posts = 2 }: { posts?: number }) => (
  <>
    {Array.from({ length: posts }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <Skeleton key={at} className={styles.post}>
        <div className={styles.person}>
          <SkeletonLoader width={40} height={40} radius={20} />
          <div className={styles.lines}>
            <SkeletonLoader width={100} height={14} />
            <SkeletonLoader width={60} height={10} />
          </div>
          <SkeletonLoader width={60} height={28} radius={14} />
        </div>
        <SkeletonLoader height={14} />
        <SkeletonLoader width={200} height={14} />
        <SkeletonLoader height={150} radius={10} />
      </Skeleton>
    ))}
  </>
);
