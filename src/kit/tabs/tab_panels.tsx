import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { VisibleWhen } from '@/core/router/page';
import { useValue } from '@/core/state/use_store';
import { keepsDrags, withSlider } from '../sliding/slider';
import { panelChange } from '../visibility/use_floating';
import { Later } from '../widgets/later';
import styles from './tab_panels.module.css';
import type { TabPosition } from './tab_position';

interface TabPanelsProps<T> {
  at: TabPosition;
  items: readonly T[];
  keyOf: (item: T) => string | number;
  /** Draws a panel when it first comes into sight; from then on it is kept. */
  panel: (item: T, index: number) => ReactNode;
  /** Stands in a panel's place for the moment in which it is drawn. */
  soon?: (item: T) => ReactNode;
  /** The panels are as high as their content, and what is around them scrolls. */
  flowing?: boolean;
}

/** Panels side by side that follow the finger and keep their place. */
export function TabPanels<T>({ at, items, keyOf, panel, soon, flowing }: TabPanelsProps<T>) {
  const frame = useRef<HTMLDivElement>(null);
  const index = useValue(at.index);
  const [seen, setSeen] = useState(() => new Set<string | number>());

  useLayoutEffect(() => {
    const row = frame.current!.firstElementChild as HTMLElement;
    row.style.transform = `translate3d(${-100 * at.index.value}%, 0, 0)`;
    return withSlider(({ Swiper }) => {
      const swiper = new Swiper(frame.current!, {
        wrapperClass: styles.row!,
        slideClass: styles.panel!,
        initialSlide: at.index.value,
        speed: 250,
        nested: true,
        threshold: 6,
        longSwipesRatio: 0.35,
        resistanceRatio: 0.4,
        touchStartPreventDefault: false,
        focusableElements: keepsDrags,
        // Rows that scroll sideways by themselves
        noSwipingSelector: '[data-no-swipe]',
      });
      let moving = false;
      const report = () => at.follow(-swiper.getTranslate() / (swiper.width || 1));
      // The engine moves the panels by itself after the finger has left; the position is read along the way.
      const watch = () => {
        if (!moving) return;
        report();
        requestAnimationFrame(watch);
      };
      swiper.on('sliderMove', report);
      swiper.on('transitionStart', () => {
        if (moving) return;
        moving = true;
        watch();
      });
      swiper.on('transitionEnd', () => {
        moving = false;
        at.follow(swiper.activeIndex);
      });
      swiper.on('slideChange', () => {
        at.index.value = swiper.activeIndex;
      });
      at.travel = (to) => {
        const near = Math.abs(to - at.value) <= 1;
        swiper.slideTo(to, near ? undefined : 0, true);
        return near && to !== at.value;
      };
      const size = new ResizeObserver(() => swiper.update());
      size.observe(frame.current!);
      return () => {
        moving = false;
        size.disconnect();
        at.travel = () => false;
        swiper.destroy(true, false);
      };
    });
  }, [at]);

  useEffect(
    () => at.index.subscribe(() => frame.current?.dispatchEvent(new Event(panelChange, { bubbles: true }))),
    [at],
  );

  // A panel is drawn as soon as an edge of it shows, and laid out only as long as one does.
  useLayoutEffect(() => {
    const panels = [...frame.current!.firstElementChild!.children];
    const look = () => {
      for (const [place, panel] of panels.entries()) panel.toggleAttribute('data-away', at.share(place) === 0);
      const fresh = items.filter((item, place) => at.share(place) > 0 && !seen.has(keyOf(item)));
      if (fresh.length > 0) setSeen(new Set([...seen, ...fresh.map(keyOf)]));
    };
    look();
    return at.subscribe(look);
  }, [at, items, keyOf, seen]);

  return (
    <div ref={frame} className={`${styles.frame} ${flowing ? styles.flowing : ''}`}>
      <div className={styles.row}>
        {items.map((item, place) => (
          <div key={keyOf(item)} className={styles.panel} role="tabpanel" inert={place !== index}>
            {seen.has(keyOf(item)) && (
              <VisibleWhen when={place === index}>
                <Later soon={soon?.(item)}>{panel(item, place)}</Later>
              </VisibleWhen>
            )}
          </div>
        ))}
      </div>
    </div>
  );
}
