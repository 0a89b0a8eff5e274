import { useEffect, useLayoutEffect, useRef } from 'react';
import { localPoint } from '../utils/local_point';

const doubleTouch = 300;
/** The second one lands no further from the first, in page pixels. */
const reach = 60;

/**
 * Keeps the second touch of a double one away from what it was not meant for: lies where the first one was for a
 * moment each time that something else comes to stand `over` its place. Without a height the place is all around.
 */
export function Glass({ over, height }: { over: unknown; height?: number }) {
  const glass = useRef<HTMLDivElement>(null);
  const hasCovered = useRef(false);
  const touched = useRef('');
  useEffect(() => {
    const touch = (event: PointerEvent) => {
      const { x, y } = localPoint(glass.current!, event);
      touched.current = `circle(${reach}px at ${x}px ${y}px)`;
    };
    window.addEventListener('pointerdown', touch, { capture: true });
    return () => window.removeEventListener('pointerdown', touch, { capture: true });
  }, []);
  useLayoutEffect(() => {
    const { current } = glass;
    if (over !== undefined) hasCovered.current = true;
    // Where nothing has stood yet, a touch is meant for what it meets.
    if (!current || !hasCovered.current) return;
    current.style.clipPath = touched.current;
    current.style.visibility = 'visible';
    const timer = setTimeout(() => {
      current.style.visibility = 'hidden';
    }, doubleTouch);
    return () => clearTimeout(timer);
  }, [over]);
  // A touch that begins here makes no click, also when the glass goes before the finger; the focus stays.
  return (
    <div
      ref={glass}
      aria-hidden
      data-testid="glass"
      style={{ position: 'absolute', inset: height === undefined ? 0 : 'auto 0 0', height, visibility: 'hidden' }}
      onTouchEnd={(event) => event.preventDefault()}
      onMouseDown={(event) => event.preventDefault()}
    />
  );
}
