import { fromBase64 } from '@/core/utils/base64';
import { type CipherBlock, checkBlock, type DevicePerformanceLevel } from '@/platform/contract/ciphers';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';

interface CipherText extends Omit<CipherBlock, 'data'> {
  /** Base64. */
  data: string;
}

/**
 * AES-CBC for bytes that the page holds already; the engine decrypts them beside the page's thread.
 * Pictures never come here: their addresses give them decrypted.
 */
export const AESByteUtils = {
  /** Warms the host's threads for pictures up; false when they do not start. */
  initialize: (level: DevicePerformanceLevel = 'medium'): Promise<boolean> =>
    host.ciphers.initialize(level).catch(() => false),

  async decryptDataBytes(block: CipherBlock): Promise<Uint8Array> {
    checkBlock(block);
    const { data, key, iv } = block as { [Part in keyof CipherBlock]: Uint8Array<ArrayBuffer> };
    const held = await crypto.subtle.importKey('raw', key, 'AES-CBC', false, ['decrypt']);
    return new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, held, data));
  },

  async decryptWithBytes({ data, key, iv }: CipherText): Promise<string> {
    const plain = await AESByteUtils.decryptDataBytes({ data: fromBase64(data), key, iv });
    return new TextDecoder('utf-8', { fatal: true }).decode(plain);
  },

  /** Reads what the service encrypts for everyone, such as the names of its servers. */
  decryptPublished(data: string): Promise<string> {
    const { key, iv } = settings().discovery;
    const bytes = (text: string) => new TextEncoder().encode(text);
    return AESByteUtils.decryptWithBytes({ data, key: bytes(key), iv: bytes(iv) });
  },
};
