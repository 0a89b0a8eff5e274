/*
 * Sends answers of differing shape through `gathered` and then `listUnder`, and checks that the
 * same rows come out wherever they stood, or that the read throws.
 */
import { expect, it } from 'vitest';
import { gathered, listUnder } from './api_answer';

const list = [1];

it.each([
  [{ code: 1, data: { list } }, list],
  [{ code: 1, list }, list],
  [{ code: 1, data: null, list }, list],
  [{ code: 1, data: { last_id: 7 }, list }, list],
  [{ code: 1, data: { data: { list } } }, list],
  [{ code: 1, data: {} }, []],
  [{ code: 1, data: { list: null, last_id: 0 } }, []],
  [{ code: 1, data: { list: '' } }, []],
  [{ code: 1, data: { list: { list } } }, undefined],
  [{ code: 1, data: { page: { list } } }, undefined],
])('%j holds the rows %j', (answer, rows) => {
  const read = () => listUnder(gathered<{ list: unknown }>(answer as never).data ?? {}, 'list');
  // An empty array is truthy, so `[]` is compared as rows; undefined alone expects the throw.
  if (rows) expect(read()).toEqual(rows);
  else expect(read).toThrow('返回内容异常');
});

it('takes no bare value beside the code for content', () => {
  const answer = { code: 1, time: 5, msg: 'ok' };
  expect(gathered(answer)).toBe(answer);
});
