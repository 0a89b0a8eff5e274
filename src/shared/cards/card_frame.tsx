import type { ReactNode } from 'react';
import styles from './card_frame.module.css';

interface CardFrameProps {
  /** What a screen reader says of the card as a whole. */
  label: string;
  onPress?: () => void;
  testId?: string;
  className?: string;
  children: ReactNode;
}

/**
 * A card that is pressed as a whole. Buttons and links inside keep their own taps when they carry the class
 * `own_tap`: they stand above the card's.
 */
export const CardFrame = ({ label, onPress, testId, className = '', children }: CardFrameProps) => (
  <article className={`${styles.card} ${className}`} data-testid={testId}>
    {onPress && <button type="button" aria-label={label} className={styles.press} onClick={onPress} />}
    {children}
  </article>
);

export const ownTap = styles.own_tap!;
