/*
 * Reads a package that consists of one line of JSON followed by its content, and checks the
 * signature over name, version and the content's SHA-256. The file is hashed as it streams by, so
 * only the head is gathered in memory.
 */
import { createHash, createPublicKey, verify } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { type PackageHead, signedText } from '@/domain/package_file';
import type { PackageInformation } from '../contract/system';

const longestHead = 4096;

/** Checks the package as the phone's package manager does before anybody may install it. */
export async function readPackage(place: string): Promise<PackageInformation | null> {
  const content = createHash('sha256');
  let head = Buffer.alloc(0);
  let end = -1;
  for await (const chunk of createReadStream(place)) {
    if (end >= 0) {
      content.update(chunk);
      continue;
    }
    head = Buffer.concat([head, chunk]);
    end = head.indexOf('\n');
    if (end >= 0) content.update(head.subarray(end + 1));
    else if (head.length > longestHead) return null;
  }
  try {
    // Without a line break end is still -1, the text is empty, and parsing it fails into null.
    const { packageName, version, key, signature } = JSON.parse(head.toString('utf8', 0, end)) as PackageHead;
    const der = Buffer.from(key, 'base64');
    const signer = createPublicKey({ key: der, format: 'der', type: 'spki' });
    const signed = Buffer.from(signedText(packageName, version, content.digest('hex')));
    if (!verify(null, signed, signer, Buffer.from(signature, 'base64'))) return null;
    // The key comes from the package itself, so this hash of it tells the caller whose signature
    // was checked.
    return { packageName, version, certificate: createHash('sha256').update(der).digest('hex') };
  } catch {
    return null;
  }
}
