/*
 * Checks what the log lets through: first a table of texts and their redacted forms, then the
 * levels, the shortening and the shape of the written lines. The console's `warn` and `error` are
 * replaced by silent spies for the whole run, and their calls are cleared after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { appLog, LogService } from './log_service';

const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
const error = vi.spyOn(console, 'error').mockImplementation(() => {});
afterEach(() => vi.clearAllMocks());

// Several rows must stay as they are: a bearer value under eight characters, a response id under
// twelve, a query behind .mp4, and a phone number inside a longer run of digits. A Chinese
// character directly before the number still counts as a word boundary.
it.each([
  ['login phone=13800138000 token=abc', 'login phone=<redacted> token=<redacted>'],
  ['Authorization: Bearer abcdefghijklmnop', 'Authorization: <redacted> <redacted>'],
  ['Bearer short', 'Bearer short'],
  ['{"password":"my secret,word","uid":5}', '{"password":"<redacted>","uid":5}'],
  ['{"password":"a\\"b, c","uid":5}', '{"password":"<redacted>","uid":5}'],
  ['{"body":"{\\"token\\":\\"a b\\",\\"uid\\":5}"}', '{"body":"{\\"token\\":\\"<redacted>\\",\\"uid\\":5}"}'],
  ['device_id=abc&tid=7&page=1', 'device_id=<redacted>&tid=<redacted>&page=1'],
  ['guid=1f deviceId: 2e user_guid=3d', 'guid=<redacted> deviceId: <redacted> user_guid=<redacted>'],
  ['//cdn/x/index.m3u8?auth=1&e=2', '//cdn/x/index.m3u8?<redacted-query>'],
  ['http://cdn/x/1.ts?auth=1 end', 'http://cdn/x/1.ts?<redacted-query> end'],
  ['//cdn/x.mp4?x=1', '//cdn/x.mp4?x=1'],
  ['Response-Id: 0123456789ab', 'Response-Id: <redacted>'],
  ['Response-Id: 0123', 'Response-Id: 0123'],
  ['电话13800138000', '电话<redacted-phone>'],
  ['013800138000', '013800138000'],
  ['/Users/bob/x', '/Users/<user>/x'],
  ['at load (http://127.0.0.1/_code/main.js:1:23)', 'at load (http://127.0.0.1/_code/main.js:1:23)'],
  ['', ''],
])('%s is written as %s', (text, clean) => {
  expect(LogService.sanitize(text)).toBe(clean);
});

it('writes warnings and errors only, shortened and in pieces', () => {
  LogService.instance.tellsAll = false;
  appLog('[Network] quiet');
  LogService.instance.debug('quiet');
  // 241 characters are one over the limit, so the last gives way to the dots. With its prefix the
  // line stays under 500 and is printed in one piece.
  LogService.instance.warning(`${'长'.repeat(240)}!`);
  LogService.instance.error('failed', new Error('token=abc'), 'game');
  expect(warn.mock.calls).toEqual([[`[NETWORK][WARNING] ${'长'.repeat(240)}...`]]);
  expect(error.mock.calls).toEqual([['[GAME][ERROR] failed'], ['[GAME][ERROR] error=Error: token=<redacted>']]);
});
