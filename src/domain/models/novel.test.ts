/*
 * Pins how a loosely written post becomes a chapter: its price, its title and its tags, and what a
 * search makes of the same post. The cases spread their own keys over one minimal post, so a key
 * given in a case replaces the one in `post`, and what a case leaves out takes the parser's
 * fallback.
 */
import { expect, it } from 'vitest';
import { parseFound } from './community_search';
import { parseNovel, tagsOf } from './novel';

const post = { id: 57, hash: 'a', content: '', ext_info: { user_id: 1, user_name: '小狐说' } };

// The order of the results is paid, fen, shown text. Once a post carries `is_paid` or
// `unlock_price`, the older `price` no longer makes it paid: with 3 it still shows 3.00 but costs
// 0 fen.
it.each([
  ['a price in fen', { is_paid: true, unlock_price: 990 }, [true, 990, '9.90']],
  ['only a price text', { is_paid: true, unlock_price_text: '6.5' }, [true, 650, '6.5']],
  ['paid without a price', { is_paid: true, price: 3 }, [false, 0, '3.00']],
  ['a price of older posts', { price: 9.9 }, [true, 990, '9.90']],
  ['a price inside the novel', { novel: { is_paid: 1, unlock_price: '120' } }, [true, 120, '1.20']],
  ['free', { is_paid: false, unlock_price: 0 }, [false, 0, '0.00']],
])('%s', (_, given, expected) => {
  const { isPaid, priceFen, displayPriceText } = parseNovel({ ...post, ...given });
  expect([isPaid, priceFen, displayPriceText]).toEqual(expected);
});

// The cut is at 24 characters, and an emoji counts as one although it takes two UTF-16 units, so
// the 24th survives whole.
it.each([
  [{ content: '\n\n  第一行  \n第二行' }, '第一行'],
  [{ content: '长'.repeat(30) }, '长'.repeat(24)],
  [{ content: `${'长'.repeat(23)}😀😀` }, `${'长'.repeat(23)}😀`],
  [{}, '小说章节 57'],
  [{ title: '标题', novel: { book_title: '长夜灯' } }, '长夜灯'],
])('a chapter is named after its book, or how it begins', (given, title) => {
  expect(parseNovel({ ...post, ...given }).title).toBe(title);
});

it('reads tags as a list or a text', () => {
  expect(tagsOf('a, b，#c  d')).toEqual(['a', 'b', 'c', 'd']);
  expect(tagsOf([1, '', 'x'])).toEqual(['1', 'x']);
  expect(parseNovel(post).tags).toEqual(['小说']);
});

it.each([
  ['a post', {}, ['社区内容', false, '']],
  ['a post with a price that nobody pays', { is_paid: false, unlock_price: 150 }, ['社区内容', false, '1.50']],
  [
    'paid is a novel',
    { is_paid: 'TRUE', unlock_price: 150, novel: { chapter_title: '第一章' } },
    ['第一章', true, '1.50'],
  ],
  ['on a board of novels', { category: 3, content: '长'.repeat(30) }, [`${'长'.repeat(24)}...`, true, '']],
])('a search finds %s', (_, given, expected) => {
  const { title, isNovel, displayPriceText } = parseFound({ ...post, ...given }, (board) => board === 3);
  expect([title, isNovel, displayPriceText]).toEqual(expected);
});

// The explicit undefined overrides the hash of `post`.
it('finds nothing that could not be opened', () => {
  expect(() => parseFound({ ...post, hash: undefined }, () => false)).toThrow();
});
