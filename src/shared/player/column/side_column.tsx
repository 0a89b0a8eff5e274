import type { CSSProperties, ReactNode } from 'react';
import styles from './side_column.module.css';

interface SideColumnProps {
  /** How far it ends above the lower edge, in design units. */
  above: number;
  children: ReactNode;
}

/** Who made what is on, and what a viewer can do with it, one below the other. */
export const SideColumn = ({ above, children }: SideColumnProps) => (
  <div className={styles.side} style={{ '--above': above } as CSSProperties}>
    {children}
  </div>
);
