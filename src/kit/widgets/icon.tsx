import type { LucideIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import styles from './icon.module.css';

interface IconProps {
  of: LucideIcon;
  size?: number;
  /** Filled means "on". */
  filled?: boolean;
  className?: string;
}

/** An icon of the one set, on its grid of 24 and with its one stroke. */
export function Icon({ of: Drawing, size = 20, filled, className }: IconProps): ReactNode {
  return (
    <Drawing
      aria-hidden
      strokeWidth={1.8}
      className={`${styles.icon} ${filled ? styles.filled : ''} ${className ?? ''}`}
      style={{ '--size': size } as CSSProperties}
    />
  );
}
