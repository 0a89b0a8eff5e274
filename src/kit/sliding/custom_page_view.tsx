import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { dragWithMouse } from './drag_scroll';
import styles from './strip.module.css';

interface CustomPageViewProps {
  /** How much of the width one page takes; the next ones look in beside it. */
  viewportFraction?: number;
  onPageChanged?: (page: number) => void;
  className?: string;
  children: readonly ReactNode[];
}

/** Pages side by side that come to rest at the left edge; the nearest one counts, also while the finger moves. */
export function CustomPageView({ viewportFraction = 1, onPageChanged, className = '', children }: CustomPageViewProps) {
  const row = useRef<HTMLDivElement>(null);
  const reported = useRef(0);

  useLayoutEffect(() => dragWithMouse(row.current!), []);

  const scrolled = () => {
    const { scrollLeft, scrollWidth, clientWidth, children: pages } = row.current!;
    const [first, second] = pages as unknown as HTMLElement[];
    // The last comes to rest before it has reached the edge.
    const isAtEnd = scrollLeft > 0 && scrollLeft + clientWidth > scrollWidth - 2;
    const last = pages.length - 1;
    const page = second && !isAtEnd ? Math.round(scrollLeft / (second.offsetLeft - first!.offsetLeft)) : last;
    if (page === reported.current || last < 0) return;
    reported.current = page;
    onPageChanged?.(page);
  };
  // Another one may be in front when some were taken away.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another number of pages moves them.
  useEffect(scrolled, [children.length]);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: whoever has a keyboard scrolls it with the arrows.
    <div ref={row} className={`${styles.pages} ${className}`} tabIndex={0} data-no-swipe onScroll={scrolled}>
      {children.map((child, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: pages are known by their place.
        <div key={place} className={styles.page} style={{ width: `${viewportFraction * 100}%` }}>
          {child}
        </div>
      ))}
    </div>
  );
}
