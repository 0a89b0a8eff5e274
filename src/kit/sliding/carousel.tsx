import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { Swiper } from 'swiper';
import { useVisibleFraction } from '../visibility/visibility';
import styles from './carousel.module.css';
import { keepsDrags, withSlider } from './slider';

interface CarouselProps<T> {
  items: readonly T[];
  keyOf: (item: T) => string | number;
  children: (item: T, index: number) => ReactNode;
  /** Milliseconds that each one stands, and that it takes to move on. */
  interval?: number;
  speed?: number;
  /** `round` at the lower right, `long` with a wider one for here, `bars` in the middle. */
  dots?: 'round' | 'long' | 'bars' | 'none';
  dotsTestId?: string;
  onChange?: (index: number) => void;
  className?: string;
}

/** More than these would lie on what the pictures say. */
const mostDots = 10;

/** Pictures that take turns without end: by themselves while they are seen, and by finger. */
export function Carousel<T>(props: CarouselProps<T>) {
  const { items, keyOf, onChange } = props;
  const all = items.map(keyOf).join(' ');
  const former = useRef(all);
  useLayoutEffect(() => {
    if (former.current === all) return;
    former.current = all;
    // Others begin with their first one, wherever the former ones were.
    onChange?.(0);
  });
  // The slider moves its slides around, so other items get a slider of their own.
  return <Slides key={all} {...props} />;
}

function Slides<T>({
  items,
  keyOf,
  children,
  interval = 4000,
  speed = 300,
  dots = 'round',
  dotsTestId,
  onChange,
  className = '',
}: CarouselProps<T>) {
  const frame = useRef<HTMLDivElement>(null);
  const swiper = useRef<Swiper>(undefined);
  const [at, setAt] = useState(0);
  const seen = useRef(0);
  const latest = useRef(onChange);
  useLayoutEffect(() => {
    latest.current = onChange;
  });

  useLayoutEffect(() => {
    if (items.length < 2) return;
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
    return withSlider(({ Swiper, Autoplay }) => {
      const slider = new Swiper(frame.current!, {
        modules: still ? [] : [Autoplay],
        wrapperClass: styles.row!,
        slideClass: styles.slide!,
        loop: true,
        speed,
        nested: true,
        threshold: 6,
        touchStartPreventDefault: false,
        focusableElements: keepsDrags,
        autoplay: { delay: interval, disableOnInteraction: false },
      });
      if (seen.current < 0.5) slider.autoplay?.stop();
      slider.on('realIndexChange', () => {
        setAt(slider.realIndex);
        latest.current?.(slider.realIndex);
      });
      const size = new ResizeObserver(() => slider.update());
      size.observe(frame.current!);
      swiper.current = slider;
      // Nothing turns under a finger, also one that scrolls the page.
      const held = new AbortController();
      const listen = { passive: true, signal: held.signal };
      frame.current!.addEventListener('touchstart', () => slider.autoplay?.stop(), listen);
      for (const end of ['touchend', 'touchcancel'] as const)
        frame.current!.addEventListener(end, () => seen.current >= 0.5 && slider.autoplay?.start(), listen);
      return () => {
        held.abort();
        size.disconnect();
        slider.destroy(true, false);
      };
    });
  }, [items.length, interval, speed]);

  useVisibleFraction(frame, (fraction) => {
    seen.current = fraction;
    const autoplay = swiper.current?.autoplay;
    if (!autoplay || swiper.current?.destroyed) return;
    if (fraction >= 0.5 && !autoplay.running) autoplay.start();
    else if (fraction < 0.5 && autoplay.running) autoplay.stop();
  });

  return (
    <div ref={frame} className={`${styles.frame} ${className}`} data-no-swipe>
      <div className={styles.row}>
        {items.map((item, place) => (
          <div key={keyOf(item)} className={styles.slide}>
            {children(item, place)}
          </div>
        ))}
      </div>
      {items.length > 1 && dots !== 'none' && (
        <div className={`${styles.dots} ${styles[dots]}`} data-testid={dotsTestId} aria-hidden>
          {items.length > mostDots ? (
            <b>
              {at + 1}/{items.length}
            </b>
          ) : (
            items.map((item, place) => <i key={keyOf(item)} className={place === at ? styles.here : ''} />)
          )}
        </div>
      )}
    </div>
  );
}
