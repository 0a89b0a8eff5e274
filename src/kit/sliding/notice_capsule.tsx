/*
 * Draws one button around a tag, a moving text and a chevron, so a tap anywhere on it calls
 * `onPress`.
 */
import { ChevronRight, Megaphone } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '../widgets/icon';
import { MarqueeText } from './marquee_text';
import styles from './notice_capsule.module.css';

interface NoticeCapsuleProps {
  label?: string;
  speed?: number;
  /**
   * Left out, the capsule is still a button that takes the focus.
   */
  onPress?: () => void;
  className?: string;
  /**
   * Stands inside a button, so it must hold no links or buttons of its own.
   */
  children: ReactNode;
}

/** One moving line of news, with a way to read all of it. */
export const NoticeCapsule = ({
  label = '公告',
  speed = 40,
  onPress,
  className = '',
  children,
}: NoticeCapsuleProps) => (
  <button type="button" className={`${styles.capsule} ${className}`} onClick={onPress}>
    <span className={styles.tag}>
      <Icon of={Megaphone} size={12} />
      {label}
    </span>
    <MarqueeText speed={speed} className={styles.line}>
      {children}
    </MarqueeText>
    <Icon of={ChevronRight} size={15} className={styles.on} />
  </button>
);
