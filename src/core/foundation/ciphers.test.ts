/*
 * Tries the ciphers against a client started in this process, which runs before the first test and
 * closes after the last. Texts and files are encrypted here and must come back unchanged, and
 * broken input must be told from a cancelled run.
 */
import { createCipheriv } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DatDecryptor } from '@/app/reserved/dat_decryptor';
import { host } from '@/platform/host';
import { encryptWithPair } from '../../../service/wire/cipher';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { AESByteUtils } from './aes_byte_utils';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

it('reads what the service publishes for everyone', async () => {
  const text = encryptWithPair('#EXTM3U 云帆', '3c9a71e0d5b84f26a1e7c39d0b52f8e4', '7d2e94b1c06a3f58');
  expect(await AESByteUtils.decryptPublished(text)).toBe('#EXTM3U 云帆');
  // 'AAAA' decodes to three bytes, less than one AES block of 16.
  await expect(AESByteUtils.decryptPublished('AAAA')).rejects.toThrow();
});

it('tells a cancelled video from one that fails', async () => {
  const files = { key: '0123456789abcdef', input: '/external/a.dat', output: '/external/a.mp4' };
  await expect(DatDecryptor.decryptFile(files)).rejects.toThrow();
  await host.files.write(files.input, Buffer.alloc(1 << 20, 1));
  await expect(DatDecryptor.decryptFile(files)).rejects.toThrow('do not fit');
  // The input is the one that just failed, yet an aborted signal resolves to false instead of
  // rejecting.
  expect(await DatDecryptor.decryptFile(files, { signal: AbortSignal.abort() })).toBe(false);
  // The 16 characters make a 128-bit key; ECB takes no IV, hence null.
  const cipher = createCipheriv('aes-128-ecb', files.key, null);
  await host.files.write(files.input, Buffer.concat([cipher.update('a video'), cipher.final()]));
  expect(await DatDecryptor.decryptFile(files)).toBe(true);
  expect(await host.files.readText(files.output)).toBe('a video');
});
