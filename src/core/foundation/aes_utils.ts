import { fromBase64, toBase64 } from '@/core/utils/base64';
import { isObject, type JsonObject } from '@/domain/parse';
import { AESByteUtils } from './aes_byte_utils';

const encoder = new TextEncoder();

/** An id names its own key: 16 characters, written twice for the key and once for the IV. */
function keyOf(id: string): { key: Uint8Array<ArrayBuffer>; iv: Uint8Array<ArrayBuffer> } {
  const name = id.padEnd(16, '0').slice(0, 16);
  return { key: encoder.encode(name + name), iv: encoder.encode(name) };
}

/** The cipher of requests and their answers. The engine works it beside the page's thread. */
export const AESUtils = {
  async encryptData(params: JsonObject, id: string): Promise<string> {
    const plain = encoder.encode(JSON.stringify(params));
    const { key, iv } = keyOf(id);
    const held = await crypto.subtle.importKey('raw', key, 'AES-CBC', false, ['encrypt']);
    return toBase64(new Uint8Array(await crypto.subtle.encrypt({ name: 'AES-CBC', iv }, held, plain)));
  },

  async decryptData(cipherText: string, id: string): Promise<JsonObject> {
    let plain: Uint8Array;
    try {
      plain = await AESByteUtils.decryptDataBytes({ data: fromBase64(cipherText), ...keyOf(id) });
    } catch {
      throw new SyntaxError('The answer cannot be decrypted');
    }
    const answer: unknown = JSON.parse(new TextDecoder().decode(plain));
    if (!isObject(answer)) throw new SyntaxError('The answer is not an object');
    return answer;
  },
};
