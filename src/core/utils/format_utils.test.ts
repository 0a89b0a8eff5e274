/*
 * Tables of inputs and expected texts for the formatters, the preview cutter, the digest and the
 * input checks. Many rows sit at a limit or just beside it, where a changed comparison or rounding
 * would show first.
 */
import { describe, expect, it } from 'vitest';
import { FormatUtils } from './format_utils';
import { InputValidator } from './input_validator';

/**
 * They can be taken out of the object because none of them uses `this`.
 */
const { formatNum, formatDuration, formatDateTimeDifference, formatFileSize } = FormatUtils;

// 15999 is cut to 15 thousands and so reads 1.5万, not 1.6万. 1024 bytes stay in B, since only a
// larger size is divided. 299,600 ms are rounded to 300 seconds before they are split, which gives
// 5分钟 and not 4分钟60秒.
it.each([
  [formatNum, 9999, '9999'],
  [formatNum, 10000, '10000'],
  [formatNum, 10001, '1万'],
  [formatNum, 15999, '1.5万'],
  [formatNum, 123456, '12.3万'],
  [formatNum, 1e8, '10000万'],
  [formatDuration, 65, '01:05'],
  [formatDuration, 3600, '1:00:00'],
  [formatDuration, 90000, '25:00:00'],
  [formatDuration, Number.NaN, '00:00'],
  [formatDateTimeDifference, 90_061_000, '1天1小时1分钟1秒'],
  [formatDateTimeDifference, 3_600_000, '1小时'],
  [formatDateTimeDifference, 400, ''],
  [formatDateTimeDifference, 299_600, '5分钟'],
  [formatFileSize, 0, '0.0B'],
  [formatFileSize, 1024, '1024.0B'],
  [formatFileSize, 1025, '1.0KB'],
  [formatFileSize, 1_572_864, '1.5MB'],
  [formatFileSize, 3_221_225_472, '3.0G'],
])('%o(%d) is "%s"', (format, value, expected) => {
  expect(format(value)).toBe(expected);
});

it.each([
  [-5, '刚刚'],
  [59, '刚刚'],
  [61, '1分钟前'],
  [2 * 3600 + 59 * 60, '2小时前'],
  [30 * 3600, '昨天'],
  [3 * 86400, '3天前'],
  [31 * 86400, '2024-03-05 08:07'],
])('%d seconds ago is "%s"', (ago, expected) => {
  // Month 2 is March. The date is built in local time, as the formatter reads it, so the last row
  // holds in every time zone.
  const then = new Date(2024, 2, 5, 8, 7).getTime() / 1000;
  expect(FormatUtils.formatTime(then, (then + ago) * 1000)).toBe(expected);
});

describe('texts', () => {
  // A "[" among the last four characters counts as the start of a code and is cut off with what
  // follows, even where the text was short enough, as in the second row. The longer code in the
  // third row has its bracket further back and stays; the fourth text is under six characters and
  // is left alone. In the last row the cut falls inside the emoji, whose remaining half is
  // dropped.
  it.each([
    ['abcdefgh[微笑]', 10, 'abcdefgh'],
    ['abc[微笑]', 10, 'abc'],
    ['abcdef[大笑哈哈]', 100, 'abcdef[大笑哈哈]'],
    ['[微笑]', 10, '[微笑]'],
    ['abcdefg😀', 8, 'abcdefg'],
  ])('the preview of %s with %d characters is %s', (text, length, expected) => {
    expect(FormatUtils.subEmojiText(text, length)).toBe(expected);
  });

  it('keep the emoji at their end where nothing is cut', () => {
    // The text has 15 characters. At a limit of 100 `previewOf` returns it untouched, where
    // `subEmojiText` would still drop the code; at 14 it is cut.
    expect(FormatUtils.previewOf('连续早起第三十天，晚安[66]', 100)).toBe('连续早起第三十天，晚安[66]');
    expect(FormatUtils.previewOf('连续早起第三十天，晚安[66]', 14)).toBe('连续早起第三十天，晚安');
  });

  it('have a digest', () => {
    expect(FormatUtils.generateMD5('云帆')).toMatch(/^[0-9a-f]{32}$/);
    expect(FormatUtils.generateMD5('1')).toBe('c4ca4238a0b923820dcc509a6f75849b');
  });
});

it.each([
  [InputValidator.phone, '', '请输入手机号'],
  [InputValidator.phone, '12800138000', '请输入正确的手机号'],
  [InputValidator.phone, '13800138000', undefined],
  [InputValidator.password, '12345', '密码至少6位'],
  [InputValidator.password, '1'.repeat(21), '密码最多20位'],
  [InputValidator.password, '1'.repeat(20), undefined],
  [InputValidator.verifyCode, '123', '验证码应为4位'],
  [InputValidator.verifyCode, '12a4', '验证码只能是数字'],
  [InputValidator.verifyCode, '1234', undefined],
])('%o("%s") says "%s"', (validate, text, errorMessage) => {
  expect(validate(text)).toEqual(errorMessage ? { isValid: false, errorMessage } : { isValid: true });
});
