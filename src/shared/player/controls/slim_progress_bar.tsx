import { type CSSProperties, type PointerEvent, useRef } from 'react';
import { localPoint } from '@/shared/player/controls/local_point';
import styles from './slim_progress_bar.module.css';

interface SlimProgressBarProps {
  /** From 0 to 1. */
  value: number;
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
const moves = 4;

/** A line across the screen that can be taken with a thumb. */
export function SlimProgressBar({ value, dragging, ...on }: SlimProgressBarProps) {
  const bar = useRef<HTMLDivElement>(null);
  const press = useRef<{ id: number; x: number; moved: boolean }>(undefined);

  const partAt = (event: PointerEvent) => {
    const width = bar.current!.offsetWidth;
    if (width <= 2 * side) return 0;
    return Math.min(1, Math.max(0, (localPoint(bar.current!, event).x - side) / (width - 2 * side)));
  };
  const move = (event: PointerEvent) => {
    const now = press.current;
    if (now?.id !== event.pointerId) return;
    if (now.moved) return on.onDragUpdate(partAt(event));
    if (Math.abs(event.clientX - now.x) < moves) return;
    now.moved = true;
    on.onDragStart(partAt(event));
  };
  const leave = (event: PointerEvent, isUp: boolean) => {
    const now = press.current;
    if (now?.id !== event.pointerId) return;
    press.current = undefined;
    if (!now.moved) return isUp ? on.onTapUp(partAt(event)) : undefined;
    if (isUp) on.onDragEnd();
    else on.onDragCancel();
  };

  return (
    <div
      ref={bar}
      className={styles.bar}
      style={{ '--played': value } as CSSProperties}
      data-held={dragging || undefined}
      data-no-swipe
      data-testid="slim_progress_bar"
      onPointerDown={(event) => {
        if (event.button !== 0 || press.current) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        press.current = { id: event.pointerId, x: event.clientX, moved: false };
      }}
      onPointerMove={move}
      onPointerUp={(event) => leave(event, true)}
      onPointerCancel={(event) => leave(event, false)}
    />
  );
}
