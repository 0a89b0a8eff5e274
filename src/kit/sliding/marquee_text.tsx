/*
 * Moves two copies of the same content by half their joint width and repeats, so the jump back to
 * the start goes unseen. An observer of the size starts the motion and adapts it when the width
 * changes.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './marquee_text.module.css';

interface MarqueeTextProps {
  children: ReactNode;
  /** It moves by speed × 1.72 pixels a second. */
  speed: number;
  direction?: 'left' | 'right';
  className?: string;
}

/** One line that passes through its box without end, followed by itself, so that there is always something to read. */
export function MarqueeText({ children, speed, direction = 'left', className = '' }: MarqueeTextProps) {
  // Written this way round, it also refuses NaN.
  if (!(speed > 0)) throw new RangeError('marquee_text speed value must be greater than 0');
  const text = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const way = ['none', 'translateX(-50%)'];
    if (direction === 'right') way.reverse();
    let motion: Animation | undefined;
    const play = () => {
      // Kept across a change of size, so that the text goes on from the same share of its way.
      const progress = motion?.effect?.getComputedTiming().progress ?? 0;
      motion?.cancel();
      // Half of 688 pixels at speed 2 is 344 / 3.44 = 100 seconds.
      const duration = (text.current!.offsetWidth / 2 / (speed * 1.72)) * 1000;
      if (duration === 0) return;
      motion = text.current!.animate({ transform: way }, { duration, iterations: Number.POSITIVE_INFINITY });
      motion.currentTime = progress * duration;
    };
    // It also reports once when observing begins, which starts the first run.
    const size = new ResizeObserver(play);
    size.observe(text.current!);
    return () => {
      size.disconnect();
      motion?.cancel();
    };
  }, [speed, direction]);

  return (
    <div data-moves className={`${styles.box} ${className}`}>
      <div ref={text} className={styles.text}>
        <span>{children}</span>
        <span aria-hidden>{children}</span>
      </div>
    </div>
  );
}
