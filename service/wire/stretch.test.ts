/*
 * Sends a small two-row answer through `stretched` to check what grows and what stays, and sends
 * grown rows back through `shrunk` to get the first values again.
 */
import { expect, test } from 'vitest';
import { shrunk, stretched } from './stretch';

const answer = {
  list: [
    { id: 7, hash: 'b41c', title: '去看海', url: 'https://a.test/sea/1.webp', like_count: 3, is_like: 1 },
    { id: 8, hash: 'c52d', title: '雪线之上', url: '', like_count: 0, is_like: 0 },
  ],
  next: 'cursor-2',
  total: 2,
};

test('what people read and count grows; ids, addresses, marks and pages stay', () => {
  const { list, ...rest } = stretched(answer) as typeof answer;
  expect(rest).toEqual({ next: 'cursor-2', total: 2 });
  // Two rows are repeated up to 24; each further round adds 1_000_000_000 to the id, which keeps
  // ids distinct.
  expect(list.length).toBeGreaterThan(20);
  expect(new Set(list.map(({ id }) => id)).size).toBe(list.length);
  const [first, second] = list;
  expect(first).toMatchObject({ id: 7, hash: 'b41c', url: 'https://a.test/sea/1.webp', is_like: 1 });
  expect(first!.title.length).toBeGreaterThan(20);
  // A count of zero stays zero.
  expect([first!.like_count, second!.like_count]).toEqual([98_765_432, 0]);
});

test('the service is asked with what it had said, whatever it was made into', () => {
  const { list } = stretched(answer) as typeof answer;
  // The third row repeats the first with id 1_000_000_007, and the remainder gives 7 again.
  for (const row of [list[0]!, list[2]!])
    expect(shrunk({ id: row.id, title: row.title })).toEqual({ id: 7, title: '去看海' });
  expect(stretched(stretched('去看海'))).toBe(stretched('去看海'));
});
