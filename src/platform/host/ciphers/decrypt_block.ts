import { createDecipheriv } from 'node:crypto';
import type { CipherBlock } from '../../contract/ciphers';
import { paddingOf } from './padding';

/** Decrypts AES-CBC in one pass; the result owns its memory and can be handed to another thread. */
export function decryptBlock({ data, key, iv }: CipherBlock): Uint8Array<ArrayBuffer> {
  // With the cipher's own padding the last block comes apart from the rest, and joining them costs a copy.
  const decipher = createDecipheriv(`aes-${key.length * 8}-cbc`, key, iv).setAutoPadding(false);
  const plain = decipher.update(data) as Buffer<ArrayBuffer>;
  decipher.final();
  return plain.subarray(0, -paddingOf(plain));
}
