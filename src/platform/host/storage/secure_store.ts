/*
 * Encrypts texts before they enter a `ValueFile` and decrypts them on reading, so both the map in
 * memory and the file hold sealed values. Names stay readable, which lets `keys` list them without
 * the key.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { SecureStore } from '../../contract/storage';
import { madeOnce } from './kept_file';
import { readValues, ValueFile } from './preferences';

const isText = (value: unknown): value is string => typeof value === 'string';

/** Values under AES-256-GCM, each bound to its own name; the key lies in a file of its own. */
export function createSecureStore(place: string, keyPlace: string): SecureStore {
  const key = madeOnce(
    keyPlace,
    () => randomBytes(32),
    ({ length }) => length === 32,
  );
  const file = new ValueFile(place, readValues(place, isText));

  const seal = (name: string, value: string) => {
    // Fresh for each value, since GCM breaks down when a key meets the same nonce twice.
    const iv = randomBytes(12);
    const cipher = createCipheriv('aes-256-gcm', key, iv).setAAD(Buffer.from(name));
    const body = Buffer.concat([cipher.update(value, 'utf8'), cipher.final()]);
    // The layout that `open` takes apart: bytes 0 to 11 nonce, 12 to 27 tag, the rest the body.
    return Buffer.concat([iv, cipher.getAuthTag(), body]).toString('base64');
  };
  const open = (name: string, sealed: string) => {
    const bytes = Buffer.from(sealed, 'base64');
    try {
      const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12), { authTagLength: 16 })
        .setAAD(Buffer.from(name))
        .setAuthTag(bytes.subarray(12, 28));
      return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8');
    } catch {
      // Altered bytes, another name, another key or too short a value all end here and read like a
      // missing one.
      return null;
    }
  };

  return {
    async read(name) {
      const sealed = file.values.get(name);
      return sealed === undefined ? null : open(name, sealed);
    },
    async write(name, value) {
      file.values.set(name, seal(name, value));
      await file.save();
    },
    async remove(name) {
      if (file.values.delete(name)) await file.save();
    },
    keys: async () => [...file.values.keys()],
  };
}
