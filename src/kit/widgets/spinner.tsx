import type { CSSProperties } from 'react';
import styles from './spinner.module.css';

interface SpinnerProps {
  size?: number;
  brand?: boolean;
  className?: string;
}

/** One arc, one turn a second, in the colour of the text beside it. */
export const Spinner = ({ size = 18, brand, className = '' }: SpinnerProps) => (
  <i
    className={`${styles.spinner} ${brand ? styles.brand : ''} ${className}`}
    style={{ '--size': size } as CSSProperties}
  />
);
