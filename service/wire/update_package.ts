/*
 * Builds a signed package in one buffer: a line of JSON with the public key and signature, then
 * the content unchanged. The signature covers the text made from name, version and the content's
 * SHA-256 digest.
 */
import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';
import { type PackageHead, signedText } from '../../src/domain/package_file';

/** Signs content as a package; `seed` is the private Ed25519 key, 32 bytes in hex. */
export function makePackage(packageName: string, version: string, content: Buffer, seed: string): Buffer {
  const der = Buffer.concat([Buffer.from('302e020100300506032b657004220420', 'hex'), Buffer.from(seed, 'hex')]);
  const key = createPrivateKey({ key: der, format: 'der', type: 'pkcs8' });
  const digest = createHash('sha256').update(content).digest('hex');
  const head: PackageHead = {
    packageName,
    version,
    key: createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64'),
    signature: sign(null, Buffer.from(signedText(packageName, version, digest)), key).toString('base64'),
  };
  // JSON escapes line breaks inside strings, so the first newline is surely the end of the head.
  return Buffer.concat([Buffer.from(`${JSON.stringify(head)}\n`), content]);
}
