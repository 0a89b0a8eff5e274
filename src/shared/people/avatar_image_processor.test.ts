/*
 * Checks the limits on an avatar's file size, pixels and encoded size, with values at each limit
 * and just past it.
 */
import { expect, test, vi } from 'vitest';
import { checkPixels, checkSize, smallEnough } from './avatar_image_processor';

// The limits themselves still pass: 5000 × 5000 is exactly 25,000,000 pixels, while 5001 × 5000
// makes 25,005,000 and is refused.
test.each([
  [() => checkSize(10_485_760), undefined],
  [() => checkSize(10_485_761), '原图不能超过10MB'],
  [() => checkSize(0), '图片文件无效，请重新选择'],
  [() => checkPixels({ width: 256, height: 256 }), undefined],
  [() => checkPixels({ width: 255, height: 4000 }), '图片宽高均不能低于256像素'],
  [() => checkPixels({ width: 5000, height: 5000 }), undefined],
  [() => checkPixels({ width: 5001, height: 5000 }), '图片总像素不能超过2500万'],
])('%s: %s', (check, refusal) => {
  if (refusal) expect(check).toThrow(refusal);
  else expect(check).not.toThrow();
});

// In the last row no try gets down to 307,200 bytes, so all 13 qualities are used and the smallest
// result, exactly at the upper limit, is sent.
test.each([
  [[307_200], 1, 307_200],
  [[307_201, 300_000], 2, 300_000],
  [[600_000, 512_000, 520_000], 13, 512_000],
])('encodings of %j bytes: %i tries, %i bytes are sent', async (sizes, tries, sent) => {
  // The running call is already recorded when this body runs, hence the minus one. Tries beyond
  // the list give 600,000 bytes.
  const encode = vi.fn(async () => new Uint8Array(sizes[encode.mock.calls.length - 1] ?? 600_000));
  expect((await smallEnough(encode)).length).toBe(sent);
  expect(encode).toHaveBeenCalledTimes(tries);
});

test('a picture that stays too large is refused', async () => {
  await expect(smallEnough(async () => new Uint8Array(512_001))).rejects.toThrow('头像压缩后仍超过500KB');
});
