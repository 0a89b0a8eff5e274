import { Flame, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from './icon';
import styles from './marks.module.css';
import { Yuan } from './own_icons';

type MarkLook = 'paid' | 'owned' | 'amber' | 'ad' | 'time' | 'top1' | 'top2' | 'top3';

/** A few small words on a picture. */
export const Mark = ({
  look,
  icon,
  filled,
  children,
}: {
  look: MarkLook;
  icon?: LucideIcon;
  filled?: boolean;
  children: ReactNode;
}) => (
  <span className={`${styles.mark} ${styles[look]}`}>
    {icon && <Icon of={icon} size={10} filled={filled} />}
    {children}
  </span>
);

/** The category of what stands beside it. */
export const Tag = ({ children }: { children: ReactNode }) => <span className={styles.tag}>{children}</span>;

export type StateLook = 'good' | 'wait' | 'calm' | 'play' | 'bad' | 'off';

/** How far something has come. */
export const StateChip = ({
  look,
  icon,
  filled,
  children,
}: {
  look: StateLook;
  icon?: LucideIcon;
  filled?: boolean;
  children: ReactNode;
}) => (
  <span className={`${styles.state} ${styles[look]}`}>
    {icon && <Icon of={icon} size={12} filled={filled} />}
    {children}
  </span>
);

/** An unread counter; nothing at 0. */
export const Count = ({ value, className }: { value: number; className?: string }) =>
  value > 0 ? <span className={`${styles.count} ${className ?? ''}`}>{value > 99 ? '99+' : value}</span> : null;

export const PaidMark = () => (
  <Mark look="paid" icon={Yuan}>
    付费
  </Mark>
);

export const OwnedMark = () => <Mark look="owned">已购</Mark>;

export const HotMark = () => (
  <Mark look="paid" icon={Flame} filled>
    热门
  </Mark>
);

/** Stands on everything that somebody paid for to be shown. */
export const AdMark = () => <Mark look="ad">广告</Mark>;

/** The first three of a ranking; a plain number after them. */
export const RankMark = ({ rank }: { rank: number }) =>
  rank <= 3 ? <Mark look={`top${rank as 1 | 2 | 3}`}>TOP{rank}</Mark> : <Mark look="time">{rank}</Mark>;
