import { Heart, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { FormatUtils } from '@/core/utils/format_utils';
import { KxCachedImage, type KxImageLoadingPlaceholderType } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { Mark } from '@/kit/widgets/marks';
import { PlayMark } from '@/kit/widgets/own_icons';
import styles from './cover.module.css';

interface CoverProps {
  /** A whole address, or a resource path with its size and ending. */
  path: string;
  placeholder?: KxImageLoadingPlaceholderType;
  /** Left at the foot; nothing at 0. */
  plays?: number;
  likes?: number;
  /** Before the plays and the likes. */
  icons?: readonly [LucideIcon, LucideIcon];
  /** Right at the foot, on a dark chip of its own where the picture is large or nothing stands beside it. */
  seconds?: number;
  /** In the upper corners, such as the price. */
  mark?: ReactNode;
  markLeft?: ReactNode;
  /** A round button to play in the middle; the card takes the tap. */
  playable?: boolean;
  large?: boolean;
  className?: string;
  children?: ReactNode;
}

const usual = [PlayMark, Heart] as const;

/** A picture with what must be known of it: at most four things, over a shade. */
export function Cover({
  path,
  placeholder = 'smallPoster',
  plays = 0,
  likes = 0,
  icons = usual,
  seconds,
  mark,
  markLeft,
  playable,
  large,
  className = '',
  children,
}: CoverProps) {
  const hasCounts = plays > 0 || likes > 0;
  return (
    <div className={`${styles.cover} ${large ? styles.large : ''} ${className}`}>
      <KxCachedImage path={path} placeholder={placeholder} />
      {(hasCounts || seconds !== undefined) && (
        <div className={styles.foot}>
          {plays > 0 && (
            <span>
              <Icon of={icons[0]} size={12} />
              {FormatUtils.formatNum(plays)}
            </span>
          )}
          {likes > 0 && (
            <span>
              <Icon of={icons[1]} size={12} />
              {FormatUtils.formatNum(likes)}
            </span>
          )}
          {seconds !== undefined && (
            <span className={styles.end}>
              {large || !hasCounts ? (
                <Mark look="time">{FormatUtils.formatDuration(seconds)}</Mark>
              ) : (
                FormatUtils.formatDuration(seconds)
              )}
            </span>
          )}
        </div>
      )}
      {markLeft && <span className={styles.left}>{markLeft}</span>}
      {mark && <span className={styles.right}>{mark}</span>}
      {playable && (
        <span className={styles.go}>
          <Icon of={PlayMark} size={22} />
        </span>
      )}
      {children}
    </div>
  );
}
