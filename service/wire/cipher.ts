import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';

/** An id names its own key: padded to 16 characters, written twice for AES-256, once for the IV. */
function keyOf(id: string) {
  const iv = Buffer.from(id.padEnd(16, '0').slice(0, 16));
  return { key: Buffer.concat([iv, iv]), iv };
}

export function encryptText(text: string, id: string): string {
  const { key, iv } = keyOf(id);
  const cipher = createCipheriv('aes-256-cbc', key, iv);
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64');
}

export function decryptText(cipherText: string, id: string): string {
  const { key, iv } = keyOf(id);
  const cipher = createDecipheriv('aes-256-cbc', key, iv);
  return cipher.update(cipherText, 'base64', 'utf8') + cipher.final('utf8');
}

/** The fixed pair of name records and playlists. */
export function encryptWithPair(text: string, key: string, iv: string): string {
  const cipher = createCipheriv('aes-256-cbc', Buffer.from(key), Buffer.from(iv));
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64');
}

export const newResponseId = () => randomBytes(8).toString('hex');
