import { closeSync, fstatSync, openSync, readSync, writeFileSync } from 'node:fs';
import { parentPort, workerData } from 'node:worker_threads';
import { ecb } from '@noble/ciphers/aes.js';
import { blockSize, paddingOf } from '../ciphers/padding';

export interface FileDecryptionJob {
  key: Uint8Array;
  input: string;
  output: string;
}

/** Bytes of the input that are done, and all of them. */
export type FileDecryptionProgress = [done: number, total: number];

const chunkSize = 256 * 1024;

const { key, input, output } = workerData as FileDecryptionJob;
// Decrypts in place: the platform's own cipher makes new memory for every chunk, faster than it is collected.
const cipher = ecb(key, { disablePadding: true });
const buffer = new Uint8Array(chunkSize);
const source = openSync(input, 'r');
const target = openSync(output, 'w');
const total = fstatSync(source).size;

for (let done = 0; done < total; ) {
  const length = readSync(source, buffer, 0, chunkSize, done);
  if (length === 0 || length % blockSize !== 0) throw new Error('The file is cut off');
  const chunk = buffer.subarray(0, length);
  cipher.decrypt(chunk, chunk);
  done += length;
  writeFileSync(target, done < total ? chunk : chunk.subarray(0, -paddingOf(chunk)));
  parentPort!.postMessage([done, total] satisfies FileDecryptionProgress);
}
closeSync(source);
closeSync(target);
