/*
 * Decrypts blocks on a worker thread, answering each request under its own id.
 */
import { parentPort } from 'node:worker_threads';
import type { CipherBlock } from '../../contract/ciphers';
import { decryptBlock } from '../ciphers/decrypt_block';

export interface DecryptRequest extends CipherBlock {
  id: number;
}

/** Has either data or an error. */
export interface DecryptResponse {
  id: number;
  data?: Uint8Array;
  error?: string;
}

const port = parentPort!;

port.on('message', ({ id, ...block }: DecryptRequest) => {
  try {
    const data = decryptBlock(block);
    // The buffer is moved to the other thread rather than copied, so `data` is unusable here
    // afterwards.
    port.postMessage({ id, data } satisfies DecryptResponse, [data.buffer]);
  } catch (error) {
    port.postMessage({ id, error: (error as Error).message } satisfies DecryptResponse);
  }
});

port.postMessage('ready');
