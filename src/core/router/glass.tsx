import { useLayoutEffect, useRef } from 'react';

const doubleTouch = 300;

/**
 * Keeps the second touch of a double one away from what it was not meant for: lies over its place for a moment
 * each time that something else comes to stand `over` it. Without a height the place is all around.
 */
export function Glass({ over, height }: { over: unknown; height?: number }) {
  const glass = useRef<HTMLDivElement>(null);
  const hasCovered = useRef(false);
  useLayoutEffect(() => {
    const { current } = glass;
    if (over !== undefined) hasCovered.current = true;
    // Where nothing has stood yet, a touch is meant for what it meets.
    if (!current || !hasCovered.current) return;
    current.hidden = false;
    const timer = setTimeout(() => {
      current.hidden = true;
    }, doubleTouch);
    return () => clearTimeout(timer);
  }, [over]);
  // A touch that begins here makes no click, also when the glass goes before the finger; the focus stays.
  return (
    <div
      ref={glass}
      hidden
      aria-hidden
      data-testid="glass"
      style={{ position: 'absolute', inset: height === undefined ? 0 : 'auto 0 0', height }}
      onTouchEnd={(event) => event.preventDefault()}
      onMouseDown={(event) => event.preventDefault()}
    />
  );
}
