import { cbc } from '@noble/ciphers/aes.js';
import { fromBase64, toBase64 } from '@/core/utils/base64';
import { isObject, type JsonObject } from '@/domain/parse';

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** An id names its own key: 16 characters, written twice for the key and once for the IV. */
function keyOf(id: string): { key: Uint8Array<ArrayBuffer>; iv: Uint8Array<ArrayBuffer> } {
  const name = id.padEnd(16, '0').slice(0, 16);
  return { key: encoder.encode(name + name), iv: encoder.encode(name) };
}

function parse(plain: BufferSource): JsonObject {
  const answer: unknown = JSON.parse(decoder.decode(plain));
  if (!isObject(answer)) throw new SyntaxError('The answer is not an object');
  return answer;
}

const unreadable = () => new SyntaxError('The answer cannot be decrypted');

/** The cipher of requests and their answers. */
export const AESUtils = {
  encryptData(params: JsonObject, id: string): string {
    const { key, iv } = keyOf(id);
    return toBase64(cbc(key, iv).encrypt(encoder.encode(JSON.stringify(params))));
  },

  decryptData(cipherText: string, id: string): JsonObject {
    const { key, iv } = keyOf(id);
    let plain: Uint8Array;
    try {
      plain = cbc(key, iv).decrypt(fromBase64(cipherText));
    } catch {
      throw unreadable();
    }
    return parse(plain as Uint8Array<ArrayBuffer>);
  },

  /** The same on a thread of the engine's own, for texts that would hold up the screen. */
  async decryptLargeData(cipherText: string, id: string): Promise<JsonObject> {
    const { key, iv } = keyOf(id);
    let plain: ArrayBuffer;
    try {
      const held = await crypto.subtle.importKey('raw', key, 'AES-CBC', false, ['decrypt']);
      plain = await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, held, fromBase64(cipherText));
    } catch {
      throw unreadable();
    }
    return parse(plain);
  },
};
