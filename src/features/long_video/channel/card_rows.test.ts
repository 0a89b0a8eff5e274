/*
 * Checks how a flat list of videos is cut into cards, and that cards untouched by a longer list
 * remain the same objects. Each card is written as a short text, so a whole arrangement can be
 * compared at a glance.
 */
import { expect, it, test } from 'vitest';
import { VideoModel } from '@/domain/models/video';
import { type CardRow, cardRows } from './card_rows';

const videos = (count: number) => Array.from({ length: count }, (_, at) => VideoModel.of({ id: at + 1 }));
/**
 * `big 7` is a large card with video 7; `12 13 +` is a pair that a section follows.
 */
const words = ({ first, second, isBig, hasSection }: CardRow) =>
  `${isBig ? 'big ' : ''}${first.id}${second ? ` ${second.id}` : ''}${hasSection ? ' +' : ''}`;

test.each([
  [0, []],
  [3, ['1 2', '3']],
  [7, ['1 2', '3 4', '5 6', 'big 7']],
  [11, ['1 2', '3 4', '5 6', 'big 7', '8 9', '10 11']],
  [13, ['1 2', '3 4', '5 6', 'big 7', '8 9', '10 11', '12 13 +']],
  // The 24th ends the list alone; the 12th stands beside the 13th.
  [
    24,
    [
      '1 2',
      '3 4',
      '5 6',
      'big 7',
      '8 9',
      '10 11',
      '12 13 +',
      'big 14',
      '15 16',
      '17 18',
      '19 20',
      'big 21',
      '22 23',
    ].concat('24 +'),
  ],
])('%i videos stand in these cards', (count, cards) => {
  expect(cardRows()(videos(count)).map(words)).toEqual(cards);
});

it('keeps the cards that more videos do not change', () => {
  const arrange = cardRows();
  const all = videos(9);
  const before = arrange(all.slice(0, 3));
  const after = arrange(all);
  // The first card is still 1 and 2. The second held 3 alone and now holds 3 and 4, so it has to
  // be a new object.
  expect(after[0]).toBe(before[0]);
  expect(after[1]).not.toBe(before[1]);
});
