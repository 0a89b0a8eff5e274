import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './marquee_text.module.css';

interface MarqueeTextProps {
  children: ReactNode;
  /** Both the box and the text pass at speed × 1.72 pixels a second, so that a short text can be read too. */
  speed: number;
  direction?: 'left' | 'right';
  className?: string;
}

/** One line that passes through its box without end. */
export function MarqueeText({ children, speed, direction = 'left', className = '' }: MarqueeTextProps) {
  if (!(speed > 0)) throw new RangeError('marquee_text speed value must be greater than 0');
  const box = useRef<HTMLDivElement>(null);
  const text = useRef<HTMLSpanElement>(null);

  useLayoutEffect(() => {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    let motion: Animation | undefined;
    const play = () => {
      const [room, width] = [box.current!.clientWidth, text.current!.offsetWidth];
      // The first time it already stands in its box.
      const time = motion?.effect?.getComputedTiming().progress ?? room / (room + width);
      motion?.cancel();
      if (width === 0) return;
      const way = [`translateX(${room}px)`, `translateX(${-width}px)`];
      if (direction === 'right') way.reverse();
      const duration = ((room + width) / (speed * 1.72)) * 1000;
      motion = text.current!.animate({ transform: way }, { duration, iterations: Number.POSITIVE_INFINITY });
      motion.currentTime = time * duration;
    };
    const size = new ResizeObserver(play);
    size.observe(box.current!);
    size.observe(text.current!);
    return () => {
      size.disconnect();
      motion?.cancel();
    };
  }, [speed, direction]);

  return (
    <div ref={box} className={`${styles.box} ${className}`}>
      <span ref={text}>{children}</span>
    </div>
  );
}
