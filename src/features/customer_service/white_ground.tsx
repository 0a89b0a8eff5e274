import type { ReactNode } from 'react';
import styles from './white_ground.module.css';

/** What every page of customer service stands on. */
export const WhiteGround = ({ children }: { children: ReactNode }) => <div className={styles.ground}>{children}</div>;
