import { rename, rm } from 'node:fs/promises';
import { Worker } from 'node:worker_threads';
import { checkKey, type FileDecryptionOptions } from '../../contract/ciphers';
import { PlatformFailure } from '../../contract/failure';
import { bundleOf } from '../workers/bundle_of';
import type { FileDecryptionJob, FileDecryptionProgress } from '../workers/file_decryption_worker';

/**
 * Decrypts a whole file (AES-ECB) on a thread of its own, beside its output, which appears when all of it is there.
 * A wrong key shows in the padding at the end, a cut-off file there or in its length.
 */
export async function decryptFile(
  key: Uint8Array,
  input: string,
  output: string,
  { signal, onProgress }: FileDecryptionOptions = {},
): Promise<void> {
  checkKey(key);
  const beside = `${output}.part`;
  const workerData: FileDecryptionJob = { key, input, output: beside };
  const thread = new Worker(bundleOf('file_decryption_worker'), {
    workerData,
    resourceLimits: { maxYoungGenerationSizeMb: 2 },
  });
  try {
    await new Promise<void>((resolve, reject) => {
      const cancel = () => reject(new PlatformFailure('cancelled', 'The decryption was cancelled'));
      if (signal?.aborted) cancel();
      signal?.addEventListener('abort', cancel, { once: true });
      thread.on('message', (progress: FileDecryptionProgress) => onProgress?.(...progress));
      thread.on('error', reject);
      thread.on('exit', (code) => (code === 0 ? resolve() : reject(new Error('解密 isolate 意外退出'))));
    });
    await rename(beside, output);
  } catch (error) {
    await thread.terminate();
    await rm(beside, { force: true });
    throw error;
  }
}
