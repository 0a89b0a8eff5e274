/*
 * Pins down how episodes are cut into spans of numbers and which label a price gets.
 */
import { expect, test } from 'vitest';
import { AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { priceLabel, segmentsOf } from './episode_segments';

const episode = (episode_no: number, more: object = {}) =>
  AiDramaEpisode.tryParse({ id: episode_no, episode_no, ...more })!;
const from = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, at) => episode(first + at));

// Spans lie on a fixed grid: 40 to 75 are 36 episodes, so the first span is 31-60, not 40-69. Up
// to thirty episodes stay one span with their own bounds, such as 5-12.
test.each([
  [[], []],
  [from(1, 30), [[1, 30]]],
  [from(5, 12), [[5, 12]]],
  [
    from(1, 75),
    [
      [1, 30],
      [31, 60],
      [61, 75],
    ],
  ],
  [
    from(40, 75),
    [
      [31, 60],
      [61, 75],
    ],
  ],
])('episodes are listed thirty numbers at a time', (episodes, segments) => {
  expect(segmentsOf(episodes)).toEqual(segments);
});

test.each([
  [{ is_free: false, price: 0 }, '待解锁'],
  [{ is_free: false, price: 100, you_price: 50 }, '¥0.50'],
  [{ price: 0, you_price: 0 }, '¥0.00'],
])('%j costs %s', (json, label) => expect(priceLabel(episode(4, json))).toBe(label));
