/*
 * Checks that rows keep their block ids when the list is split again after a change.
 */
import { expect, test } from 'vitest';
import { blocksOf } from './blocks';

/**
 * Prints blocks as `id:rows` and returns `places` for the next split. With size 3, `abcdefg` gives
 * `0:abc 1:def 2:g`; an `e` moved up alone then gets the new id 3.
 */
const split = (rows: string, before?: { places: ReadonlyMap<string, number> }) => {
  const keys = [...rows];
  const blocks = blocksOf(keys, 3, before?.places);
  return {
    text: blocks.map(({ id, start, end }) => `${id}:${rows.slice(start, end)}`).join(' '),
    places: new Map(blocks.flatMap(({ id, start, end }) => keys.slice(start, end).map((key) => [key, id] as const))),
  };
};

test.each([
  ['one comes on top', 'nabcdefg', '3:n 0:abc 1:def 2:g'],
  ['one comes between', 'abncdefg', '0:abnc 1:def 2:g'],
  ['one goes', 'acdefg', '0:ac 1:def 2:g'],
  ['one goes up', 'eabcdfg', '3:e 0:abc 1:df 2:g'],
  ['more follow', 'abcdefghij', '0:abc 1:def 2:ghi 3:j'],
  ['all are others', 'opqrstu', '0:opq 1:rst 2:u'],
])('rows stay in their blocks when %s', (_, rows, expected) => {
  expect(split(rows, split('abcdefg')).text).toBe(expected);
});
