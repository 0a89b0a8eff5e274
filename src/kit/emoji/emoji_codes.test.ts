/*
 * Checks the emoji table, how texts are cut in both writings, and how characters are counted.
 */
import { expect, it } from 'vitest';
import { charactersWithEmoji, splitEmoji } from './emoji_codes';
import { emojiList } from './emoji_list';

it('knows its codes in their order', () => {
  expect(emojiList).toHaveLength(113);
  expect([emojiList[0], emojiList[112]]).toMatchObject([
    { code: '[1]', file: 'images/emoji/1.png' },
    { code: '[113]', file: 'images/emoji/113.png' },
  ]);
});

it.each([
  ['[1]好[113]', ['[1]', '好', '[113]']],
  ['[0][114][01][a][]', ['[0]', '[114]', '[01]', '[a]', '[]']],
  ['[[5]]', ['[', '[5]', ']']],
  ['', []],
])('%j', (text, parts) => {
  const found = splitEmoji(text).map((part) => (typeof part === 'string' ? part : part.code));
  // Compares the joined text and the number of emoji, not each cut: [114] fits the pattern but has
  // no entry, so it counts as plain text.
  expect(found.join('')).toBe(parts.join(''));
  expect(splitEmoji(text).filter((part) => typeof part !== 'string')).toHaveLength(
    parts.filter((part) => emojiList.some(({ code }) => code === part)).length,
  );
});

// Here [1] is plain text. The last heart and flame are joined and the hand has a skin tone, so
// that text stays whole.
it.each([
  ['a[1] 你好👋', ['a[1] 你好', '👋']],
  ['❤️🔥', ['❤️', '🔥']],
  ['❤️‍🔥 👋🏽', ['❤️‍🔥 👋🏽']],
])('between people and others %j stands as everybody writes it', (text, parts) => {
  const found = splitEmoji(text, 'signs').map((part) => (typeof part === 'string' ? part : part.code));
  expect(found).toEqual(parts);
});

// The sign is found even in the default writing, which otherwise looks for bracketed codes.
it('draws the gift of a reward itself, and keeps the sign', () => {
  const [gift, words] = splitEmoji('🎁 打赏了 ¥6.66');
  expect([gift, words]).toEqual([
    expect.objectContaining({ code: '🎁', file: 'images/emoji/107.png', name: '礼物' }),
    ' 打赏了 ¥6.66',
  ]);
});

it('counts as people do', () => {
  // [12] counts as one, the unknown [999] as five: nine in all.
  expect(charactersWithEmoji('ab[12]😀[999]')).toEqual(['a', 'b', '[12]', '😀', '[', '9', '9', '9', ']']);
});
