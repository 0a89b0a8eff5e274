import { useEffect, useState } from 'react';

/** Milliseconds until it shows, as the style sheets say too, and how soon after another one it does at once. */
const appears = 150;
const follows = 300;

let left = Number.NEGATIVE_INFINITY;

/**
 * For whatever only says that something is on its way: true where it shows after a moment, false where it takes the
 * place of another one, which it does at once.
 */
export function useLateness(): boolean {
  const [isLate] = useState(() => performance.now() - left > follows);
  useEffect(() => {
    const began = performance.now();
    return () => {
      const now = performance.now();
      if (!isLate || now - began > appears) left = now;
    };
  }, [isLate]);
  return isLate;
}
