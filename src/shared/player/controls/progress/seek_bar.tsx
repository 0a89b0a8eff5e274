/*
 * Shows and changes the place in a film, by finger or by arrow key. While a finger is down, `held`
 * takes the place of the core's position in everything drawn, and the core is sought once, when
 * the finger leaves. An arrow key seeks at once and never touches `held`.
 */
import { type CSSProperties, type PointerEvent, useRef, useState } from 'react';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { localPoint } from '@/core/utils/local_point';
import { followFinger } from '@/kit/fingers/follow_finger';
import styles from './seek_bar.module.css';

interface SeekBarProps {
  core: VideoCore;
  onTouch?: () => void;
}

/** The film's length from left to right; the finger takes it to any place, and it goes there when the finger leaves. */
export function SeekBar({ core, onTouch }: SeekBarProps) {
  const { position, duration, buffered } = useStore(core, ({ position, duration, buffered }) => ({
    position,
    duration,
    buffered,
  }));
  const line = useRef<HTMLDivElement>(null);
  const [held, setHeld] = useState<number>();

  const hold = (down: PointerEvent) => {
    // Comes before the check of the length, so that a press on the bar stays with the bar even
    // when there is nothing to seek.
    down.stopPropagation();
    if (duration === 0) return;
    // Kept outside the state because `leave` belongs to the drawing in which the finger came down
    // and would see the old `held`.
    let target = 0;
    const show = (event: { clientX: number; clientY: number }) => {
      const at = localPoint(line.current!, event).x / line.current!.offsetWidth;
      // A finger past either end counts as that end. The middle of 600 seconds is 300, but with a
      // limit of 120 the target is 120.
      target = Math.min(Math.min(1, Math.max(0, at)) * duration, core.limit() ?? duration);
      setHeld(target);
      onTouch?.();
    };
    const leave = () => {
      void core.seekTo(target);
      setHeld(undefined);
    };
    const isFollowed = followFinger(down, {
      move: ({ event }) => show(event),
      end: leave,
      tap: leave,
      // The finger was lost: the bar falls back to the core's position and nothing is sought.
      lost: () => setHeld(undefined),
    });
    // Sets the target where the finger came down. Without it, a tap that never moves would seek to
    // 0.
    if (isFollowed) show(down);
  };

  const shown = held ?? position;
  const part = (time: number) => (duration > 0 ? Math.min(1, time / duration) : 0);
  return (
    <div
      className={`${styles.bar} ${held === undefined ? '' : styles.held}`}
      style={{ '--played': part(shown), '--buffered': part(buffered) } as CSSProperties}
      role="slider"
      tabIndex={0}
      aria-label="播放进度"
      aria-valuemin={0}
      aria-valuemax={Math.round(duration)}
      aria-valuenow={Math.round(shown)}
      aria-valuetext={FormatUtils.formatDuration(shown)}
      onPointerDown={hold}
      onKeyDown={(event) => {
        const way = ({ ArrowLeft: -10, ArrowRight: 10 } as const)[event.key];
        // Other keys keep what they do on the page.
        if (way === undefined) return;
        // The page around would go on by as much.
        event.preventDefault();
        void core.seekTo(position + way);
      }}
    >
      <div ref={line} className={styles.line} />
      {held !== undefined && (
        <span className={styles.time}>
          {FormatUtils.formatDuration(held)} / {FormatUtils.formatDuration(duration)}
        </span>
      )}
    </div>
  );
}
