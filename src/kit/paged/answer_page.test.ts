/*
 * Checks that unreadable rows are dropped from a page, while a list without one readable row, or
 * no list, becomes a failure.
 */
import { expect, it } from 'vitest';
import { int } from '@/domain/parse';
import { answerPage } from './answer_page';

const failure = '加载失败：返回内容异常';

it.each([
  [[1, 'two', 3], { items: [1, 3], next: 7 }],
  [[], { items: [], next: 7 }],
  [['one', 'two'], { failure }],
  [{ page: 1 }, { failure }],
])('the rows %j', (list, page) => {
  const parse = (row: unknown) => int(row, {});
  expect(answerPage({ code: 1, data: { list, last_id: 7 } }, 'list', parse, '加载失败')).toEqual(page);
});
