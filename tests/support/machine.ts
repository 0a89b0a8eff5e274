import { expect, type Locator } from '@playwright/test';

/** Milliseconds from an act until something shows, looked for as often as the screen draws. */
export async function timeUntil(shown: Locator, act: () => Promise<unknown>): Promise<number> {
  const began = performance.now();
  await act();
  await expect.poll(() => shown.isVisible(), { intervals: [16] }).toBe(true);
  return performance.now() - began;
}

/**
 * A time limit as it stands on this machine now. Other work takes its share of the processors, and what goes through
 * several programs pays for it several times. On a quiet machine the limit is the given one.
 */
export function limitHere(milliseconds: number): number {
  const span = 200;
  const before = process.cpuUsage();
  const began = performance.now();
  while (performance.now() - began < span);
  const { user, system } = process.cpuUsage(before);
  const share = Math.min(1, (user + system) / 1000 / span);
  return milliseconds / share ** 2;
}
