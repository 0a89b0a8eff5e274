import type { CallOptions } from './call';

/** How much the device can do at the same time. */
export type DevicePerformanceLevel = 'low' | 'medium' | 'high' | 'flagship';

/** Cipher text with its AES-CBC key of 16, 24 or 32 bytes and its IV. */
export interface CipherBlock {
  data: Uint8Array;
  key: Uint8Array;
  iv: Uint8Array;
}

export function checkKey({ length }: Uint8Array): void {
  if (![16, 24, 32].includes(length)) throw new RangeError(`密钥长度必须是16、24或32字节，当前: ${length}`);
}

/** Fails for a key or an IV that AES does not take. */
export function checkBlock({ key, iv }: CipherBlock): void {
  checkKey(key);
  if (iv.length !== 16) throw new RangeError(`IV长度必须是16字节，当前: ${iv.length}`);
}

export interface FileDecryption {
  /** Its characters are the AES key. */
  key: string;
  input: string;
  output: string;
}

export interface FileDecryptionOptions extends CallOptions {
  /** Bytes of the input that are done. */
  onProgress?: (done: number, total: number) => void;
}

/** Decryption of what never enters the page. Pictures come decrypted from their own addresses. */
export interface Ciphers {
  /** Starts the threads for pictures; false when none starts; pictures show all the same. */
  initialize(level: DevicePerformanceLevel): Promise<boolean>;
  /** Turns a downloaded video into one that plays. The output appears when it is whole. */
  decryptFile(files: FileDecryption, options?: FileDecryptionOptions): Promise<void>;
}
