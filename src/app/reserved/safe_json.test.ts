/*
 * Checks how loosely typed answers are read: what counts as an object, how numbers are converted,
 * and which text of an envelope becomes the message.
 */
import { expect, it } from 'vitest';
import { SafeJson, TypedApiResult } from './safe_json';

it('reads objects and their text, and nothing else', () => {
  expect(SafeJson.from('{"a":1}').data).toEqual({ a: 1 });
  for (const value of ['[1,2]', 'oops', undefined, [1]]) {
    // The text is 'null' because `toString` writes the data as JSON, and here there is none.
    expect([SafeJson.from(value).rawOrEmpty, String(SafeJson.from(value))]).toEqual([{}, 'null']);
  }
  const numbers = SafeJson.from({ a: '12', b: '12.5', c: -12.9, d: true, e: [1] });
  // The text '12.5' falls back to 7, while the number -12.9 is cut to -12; true counts as 1, and
  // 'f' does not exist.
  expect(['a', 'b', 'c', 'd', 'e', 'f'].map((key) => numbers.getInt(key, 7))).toEqual([12, 7, -12, 1, 7, 7]);
});

it('reads the envelope of an answer', () => {
  const read = (answer: unknown) => TypedApiResult.fromDynamic(answer, (data) => data.get('url') ?? null, '未知原因');
  // The empty `msg` is passed over, so `message` supplies the text.
  expect(read({ code: '200', msg: '', message: 'busy', data: { url: 'u' } })).toMatchObject({
    code: 200,
    message: 'busy',
    data: 'u',
  });
  expect(read({})).toMatchObject({ code: -1, message: '未知原因' });
  expect(() => read({}).requireData()).toThrow('响应数据为空');
});
