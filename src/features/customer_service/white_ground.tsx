import type { ButtonHTMLAttributes, ReactNode } from 'react';
import styles from './white_ground.module.css';

/** What every page of customer service stands on. */
export const WhiteGround = ({ children }: { children: ReactNode }) => <div className={styles.ground}>{children}</div>;

/** A card that is pressed as a whole. `--edge` is its line. */
export const CardButton = ({ className = '', ...rest }: ButtonHTMLAttributes<HTMLButtonElement>) => (
  <button type="button" {...rest} className={`${styles.card} ${className}`} />
);
