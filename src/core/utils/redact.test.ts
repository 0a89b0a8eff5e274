/*
 * Compares redacted texts and nested data with their exact results, then checks the cut of long
 * texts, a circular object and the time that very long input takes.
 */
import { expect, it } from 'vitest';
import { redact, redactText } from './redact';

const secret = '<redacted>';

it.each([
  ['GET http://cdn.test/a/b.jpg?auth=1&e=2 failed', 'GET http://cdn.test/a/b.jpg?<redacted-query> failed'],
  ['(/live.html?guid=1f&did=2e)', '(/live.html?<redacted-query>)'],
  ['at load (http://127.0.0.1/_code/main.js:1:23)', 'at load (http://127.0.0.1/_code/main.js:1:23)'],
  ['是吗?13800138000', '是吗?<redacted-phone>'],
  [{ user: { token: 'a b', phone: 13800138000, age: 30 } }, { user: { token: secret, phone: secret, age: 30 } }],
  [{ items: [13800138000, null, undefined, true] }, { items: ['<redacted-phone>', null, null, true] }],
  [
    { success: true, bytes: 5, error: new TypeError('token=abc') },
    { success: true, bytes: 5, error: `TypeError: token=${secret}` },
  ],
])('%j becomes %j', (value, clean) => {
  expect(redact(value)).toEqual(clean);
  // A second pass must change nothing, so no placeholder may itself look like something to redact.
  expect(redact(redact(value))).toEqual(clean);
});

it('shortens what nobody would read, without leaving half a phone number', () => {
  // The cut at 8000 leaves five digits of the number behind the 7995 characters, and those are
  // dropped too.
  expect(redactText(`${'长'.repeat(7_995)}13800138000`)).toBe(`${'长'.repeat(7_995)}…`);
  const circle: Record<string, unknown> = {};
  // The walk stops at depth 6, which ends the circle.
  circle.self = circle;
  expect(JSON.stringify(redact(circle))).toContain('…');
  const started = performance.now();
  redactText('/'.repeat(5_000_000));
  redactText('a?'.repeat(2_000_000));
  expect(performance.now() - started).toBeLessThan(10_000);
});
