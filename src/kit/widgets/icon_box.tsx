import type { LucideIcon } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Icon } from './icon';
import styles from './icon_box.module.css';

interface IconBoxProps {
  of: LucideIcon;
  /** Any colour; the ground is a tint of it. */
  hue: string;
  /** Of the ground, in design units. */
  size?: 32 | 38 | 40 | 44;
  className?: string;
}

/** An icon on a ground of its own colour, such as before a row or over a label. */
export const IconBox = ({ of, hue, size = 40, className = '' }: IconBoxProps) => (
  <span className={`${styles.box} ${className}`} style={{ '--hue': hue, '--size': size } as CSSProperties}>
    <Icon of={of} size={size === 32 ? 18 : size === 38 ? 20 : 22} />
  </span>
);
