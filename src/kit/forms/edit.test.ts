/*
 * Compares two states of a text to find the edit between them, then settles that edit under limits
 * and checks the text and caret left.
 */
import { expect, it } from 'vitest';
import { editBetween, settle, taking, textOf } from './edit';

// The caret decides between equal letters: with it at 1 in "aaa", both letters behind it count as
// old, so the new one is the first.
it.each([
  ['a letter among its like', 'aa', 'aaa', 1, ['', 'a', 'aa']],
  ['a word over another', '我爱山', '我爱大海', 4, ['我爱', '大海', '']],
  ['a letter taken away', 'abc', 'ac', 1, ['a', '', 'c']],
  ['an emoji over one that begins alike', '😀!', '😁!', 2, ['', '😁', '!']],
])('finds %s', (_, old, now, caret, [before, put, after]) => {
  expect(editBetween(old, now, caret)).toEqual({ before, put, after });
});

it.each([
  ['at the end', '一二三四', '一二三四五六', 6, '一二三四五', 5],
  ['in the middle', '一二三四', '一霜雪二三四', 3, '一霜二三四', 2],
  ['into a full field', '一二三四五', '一霜二三四五', 2, '一二三四五', 1],
  ['over something', '一二三四五', '一霜雪雨四五', 4, '一霜雪四五', 3],
  ['emoji', '😀😀😀😀', '😀😀😀😀👍🏽👍🏽', 16, '😀😀😀😀👍🏽', 12],
  // It came from elsewhere: nothing of it is lost, and it can be made shorter.
  ['into a text that is too long', '一二三四五六七', '一二三四五六七八', 8, '一二三四五六七', 7],
  ['less of a text that is too long', '一二三四五六七', '一二三四五六', 6, '一二三四五六', 6],
])('of what is put in %s only what has a place stays', (_, old, now, caret, text, then) => {
  const edit = settle(old, editBetween(old, now, caret), { longest: 5 });
  // The caret counts UTF-16 units, not characters: four faces of 2 and one thumb of 4 give 12.
  expect([textOf(edit), edit.before.length + edit.put.length]).toEqual([text, then]);
});

it('leaves nothing half that takes several places', () => {
  // "a" and "b" leave 3 of 5 places; "[1]" fills them, so "[2]" is dropped whole.
  const limits = { longest: 5, sizeOf: (part: string) => part.length };
  const parts = (text: string) => text.match(/\[\d+]|./g) ?? [];
  expect(textOf(settle('ab', editBetween('ab', 'a[1][2]b', 7), limits, parts))).toBe('a[1]b');
});

it('changes or refuses what is put in, and nothing else', () => {
  const capitals = { take: taking((put) => put.toUpperCase()) };
  expect(settle('ab', editBetween('ab', 'axb', 2), capitals)).toEqual({ before: 'a', put: 'X', after: 'b' });
  // A refusal brings back the old "-" that was typed over.
  expect(settle('a-b', editBetween('a-b', 'a?b', 2), { take: () => undefined })).toEqual({
    before: 'a',
    put: '-',
    after: 'b',
  });
});
