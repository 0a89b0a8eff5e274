import { type CSSProperties, type PointerEvent, useRef } from 'react';
import { localPoint } from '@/core/utils/local_point';
import { type FingerWay, followFinger } from '@/kit/fingers/follow_finger';
import { decides } from '@/kit/sliding/pager_motion';
import styles from './slim_progress_bar.module.css';

interface SlimProgressBarProps {
  /** From 0 to 1. */
  value: number;
  /** The same in words. */
  text: string;
  /** The bar grows while it is held. */
  dragging: boolean;
  onDragStart: (part: number) => void;
  onDragUpdate: (part: number) => void;
  onDragEnd: () => void;
  /** A finger that came and went without moving. */
  onTapUp: (part: number) => void;
  onDragCancel: () => void;
}

/** The ends are as easy to reach as the middle: this much of each side counts as the end, in page pixels. */
const side = 15;

/** A line across the screen that can be taken with a thumb. */
export function SlimProgressBar({ value, text, dragging, ...on }: SlimProgressBarProps) {
  const bar = useRef<HTMLDivElement>(null);

  const partAt = ({ event }: FingerWay) => {
    const width = bar.current!.offsetWidth;
    if (width <= 2 * side) return 0;
    return Math.min(1, Math.max(0, (localPoint(bar.current!, event).x - side) / (width - 2 * side)));
  };
  // The finger outlives many drawings of the bar.
  const latest = useRef(on);
  latest.current = on;
  const hold = (event: PointerEvent) => {
    followFinger(event, {
      // What goes up or down belongs to the column of films, which decides at the same moment.
      slack: decides,
      begin: (way) => {
        if (Math.abs(way.x) < Math.abs(way.y)) return false;
        latest.current.onDragStart(partAt(way));
        return true;
      },
      move: (way) => latest.current.onDragUpdate(partAt(way)),
      end: () => latest.current.onDragEnd(),
      lost: () => latest.current.onDragCancel(),
      tap: (way) => latest.current.onTapUp(partAt(way)),
    });
  };

  return (
    <div
      ref={bar}
      className={styles.bar}
      style={{ '--played': value } as CSSProperties}
      data-held={dragging || undefined}
      data-no-swipe
      data-testid="slim_progress_bar"
      role="slider"
      tabIndex={0}
      aria-label="播放进度"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(value * 100)}
      aria-valuetext={text}
      onPointerDown={hold}
    />
  );
}
