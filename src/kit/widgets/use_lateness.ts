import { useEffect, useState } from 'react';

/** Milliseconds until it shows, as the style sheets say too, and how soon after another one it does at once. */
const appears = 150;
const follows = 300;

let left = Number.NEGATIVE_INFINITY;
/** From when on each of those that stand shows. */
const standing = new Set<{ from: number }>();

/** Somebody has waited for a while already: what says so next shows at once. */
export const hasWaited = (): void => {
  left = performance.now();
};

/**
 * For whatever only says that something is on its way: true where it shows after a moment, false where it takes the
 * place of another one, which it does at once.
 */
export function useLateness(): boolean {
  const [isLate] = useState(() => {
    const now = performance.now();
    // The one whose place it takes leaves only after this has been drawn.
    return now - left > follows && ![...standing].some(({ from }) => from < now);
  });
  useEffect(() => {
    const own = { from: performance.now() + (isLate ? appears : 0) };
    standing.add(own);
    return () => {
      standing.delete(own);
      const now = performance.now();
      if (own.from < now) left = now;
    };
  }, [isLate]);
  return isLate;
}
