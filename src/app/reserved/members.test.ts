/*
 * Checks batch decryption against Node's own cipher, and the text helpers against fixed results.
 */
import { createCipheriv, randomBytes } from 'node:crypto';
import { expect, it } from 'vitest';
import { Ciphers, Formats } from './members';

it('decrypts each block for itself', async () => {
  const [key, iv, plain] = [randomBytes(32), randomBytes(16), randomBytes(1000)];
  const cipher = createCipheriv('aes-256-cbc', key, iv);
  const good = { data: Buffer.concat([cipher.update(plain), cipher.final()]), key, iv };
  // 999 bytes are no multiple of the 16-byte block, so the middle one gives null and its
  // neighbours still decrypt.
  const [first, damaged, last] = await Ciphers.decryptBatch([good, { ...good, data: randomBytes(999) }, good]);
  expect([first, last].map((bytes) => plain.equals(bytes!))).toEqual([true, true]);
  expect(damaged).toBeNull();
  // A key of a wrong length fails the whole batch instead of giving null.
  await expect(Ciphers.decryptBatch([good, { ...good, key: randomBytes(20) }])).rejects.toThrow('当前: 20');
});

it('writes durations and breaks', () => {
  // 3,723,456 ms are 1 h, 2 min, 3 s and 456 ms; below one hour the 432 ms are dropped.
  expect([Number.NaN, 65_432, 3_723_456].map(Formats.formatDurationMs)).toEqual(['00:00', '01:05', '1:02:03:456']);
  // The emoji is two UTF-16 units but one code point, so no break may split it.
  expect(Formats.insertCharacterBreak('a😀')).toBe('a\u200B😀\u200B');
});
