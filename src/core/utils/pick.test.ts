/*
 * Checks that seeded picks repeat, spread about evenly over three items and give undefined for an
 * empty list.
 */
import { expect, test } from 'vitest';
import { pickBySeed } from './pick';

test('a seed always picks the same, and seeds in a row pick each about as often', () => {
  // Seeds start at 1 because 0 picks at random.
  const picks = Array.from({ length: 3000 }, (_, at) => pickBySeed(['a', 'b', 'c'], at + 1)!);
  expect(picks).toEqual(picks.map((_, at) => pickBySeed(['a', 'b', 'c'], at + 1)));
  for (const one of ['a', 'b', 'c']) expect(picks.filter((pick) => pick === one).length).toBeGreaterThan(900);
  expect(pickBySeed([], 7)).toBeUndefined();
});
