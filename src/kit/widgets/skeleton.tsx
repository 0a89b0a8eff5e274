import type { CSSProperties, ReactNode } from 'react';
import styles from './skeleton.module.css';
import { useLateness } from './use_lateness';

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

/** Cards whose shape is known before their words are: pass them with any words. */
export const Soon = ({ className = '', children }: { className?: string; children: ReactNode }) => (
  <div className={`${styles.soon} ${useLateness() ? styles.late : ''} ${className}`} aria-hidden inert>
    {children}
  </div>
);

/** Blocks that one light passes over together. */
interface SkeletonProps {
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}

export const Skeleton = ({ className = '', style, children }: SkeletonProps) => (
  <div
    className={`${styles.light} ${useLateness() ? styles.late : ''} ${className}`}
    style={style}
    role="status"
    aria-label="加载中"
  >
    {children}
  </div>
);
