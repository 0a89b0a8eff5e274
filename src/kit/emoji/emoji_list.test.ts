/*
 * Checks the emoji list against its expected numbering and against the picture files on disk,
 * whose paths start from the working directory.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { emojiList } from './emoji_list';

test('every code from [1] to [113] has a picture and a name of its own', () => {
  expect(emojiList.map(({ code }) => code)).toEqual(Array.from({ length: 113 }, (_, at) => `[${at + 1}]`));
  expect(emojiList.filter(({ file }) => !existsSync(`assets/${file}`))).toEqual([]);
  expect(new Set(emojiList.map(({ name }) => name)).size).toBe(113);
});
