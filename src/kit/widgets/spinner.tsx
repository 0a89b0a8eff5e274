import type { CSSProperties } from 'react';
import styles from './spinner.module.css';

/** One arc, one turn a second, in the colour of the text beside it. */
export const Spinner = ({ size = 18, brand }: { size?: number; brand?: boolean }) => (
  <i className={`${styles.spinner} ${brand ? styles.brand : ''}`} style={{ '--size': size } as CSSProperties} />
);
