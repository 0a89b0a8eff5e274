import { createDecipheriv } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { rename, rm, stat } from 'node:fs/promises';
import { PassThrough } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { checkKey, type FileDecryptionOptions } from '../../contract/ciphers';
import { PlatformFailure } from '../../contract/failure';

const chunkSize = 256 * 1024;

/**
 * Decrypts a whole file (AES-ECB, PKCS7) piece by piece beside its output, which appears when all of it is there.
 * A wrong key shows in the padding at the end, a cut-off file in its length.
 */
export async function decryptFile(
  key: string,
  input: string,
  output: string,
  { signal, onProgress }: FileDecryptionOptions = {},
): Promise<void> {
  const keyBytes = Buffer.from(key);
  checkKey(keyBytes);
  const beside = `${output}.part`;
  try {
    const { size } = await stat(input);
    let done = 0;
    const counted = async function* (source: AsyncIterable<Buffer>) {
      for await (const chunk of source) {
        yield chunk;
        done += chunk.length;
        onProgress?.(done, size);
      }
      if (done !== size) throw new Error('The file has changed while it was read');
    };
    const decipher =
      size === 0 ? new PassThrough() : createDecipheriv(`aes-${keyBytes.length * 8}-ecb`, keyBytes, null);
    const source = createReadStream(input, { highWaterMark: chunkSize, end: Math.max(0, size - 1) });
    await pipeline(source, counted, decipher, createWriteStream(beside), { signal });
    await rename(beside, output);
  } catch (error) {
    await rm(beside, { force: true });
    if (signal?.aborted) throw new PlatformFailure('cancelled', 'The decryption was cancelled');
    throw error;
  }
}
