import type { CSSProperties, ReactNode } from 'react';
import styles from './skeleton.module.css';

interface SkeletonLoaderProps {
  /** In design units; the whole width without. */
  width?: number;
  height: number;
  radius?: number;
  className?: string;
}

const length = (units: number | undefined) => (units === undefined ? undefined : `calc(${units} * var(--dp))`);

/** A block in the place of something that is on its way. */
export const SkeletonLoader = ({ width, height, radius = 4, className = '' }: SkeletonLoaderProps) => (
  <i
    className={`${styles.block} ${className}`}
    style={{ width: length(width), height: length(height), borderRadius: length(radius) } as CSSProperties}
  />
);

/** Blocks that one light passes over together. */
export const Skeleton = ({ children, className = '' }: { children: ReactNode; className?: string }) => (
  <div className={`${styles.light} ${className}`} role="status" aria-label="加载中">
    {children}
  </div>
);

const Lines = ({ children }: { children?: ReactNode }) => (
  <div className={styles.lines}>
    {children}
    <SkeletonLoader height={14} />
    <SkeletonLoader width={110} height={10} />
  </div>
);

/** Video cards in pairs, below a large one when `large`. */
export const VideoCardsSkeleton = ({ pairs = 3, large }: { pairs?: number; large?: boolean }) => (
  <Skeleton className={styles.pairs}>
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

/** Rows with a picture at the left: `round` for people. */
export const RowsSkeleton = ({ rows = 6, round }: { rows?: number; round?: boolean }) => (
  <Skeleton className={styles.rows}>
    {Array.from({ length: rows }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
      <div key={at} className={styles.line}>
        <SkeletonLoader width={round ? 48 : 144} height={round ? 48 : 81} radius={round ? 24 : 10} />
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
