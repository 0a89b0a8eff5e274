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
  useEffect(() => {
    reported.current = Math.min(reported.current, Math.max(0, children.length - 1));
  }, [children.length]);

  const scrolled = () => {
    const pageWidth = row.current!.clientWidth * viewportFraction;
    const page = Math.min(children.length - 1, Math.round(row.current!.scrollLeft / pageWidth));
    if (page === reported.current) return;
    reported.current = page;
    onPageChanged?.(page);
  };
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
