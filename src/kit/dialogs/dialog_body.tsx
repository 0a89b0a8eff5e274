import type { HTMLAttributes } from 'react';
import styles from './dialog_body.module.css';

/** What a dialog says, above its buttons: it scrolls where the screen is too low for both. */
export const DialogBody = ({ className, ...rest }: HTMLAttributes<HTMLDivElement>) => (
  <div {...rest} className={`${styles.body} ${className ?? ''}`} />
);
