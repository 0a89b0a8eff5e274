import { mkdirSync } from 'node:fs';
import { join, normalize, sep } from 'node:path';
import { PlatformFailure } from '../../contract/failure';

const roots = ['documents', 'temporary', 'external', 'gallery'];

/** Where this phone keeps its things on the computer's disk. */
export class DataDirectory {
  constructor(readonly root: string) {
    for (const name of [...roots, 'system']) mkdirSync(join(root, name), { recursive: true, mode: 0o700 });
  }

  /** The place of a phone's path such as `/documents/a.txt`; refused when it leads anywhere else. */
  resolve(path: string): string {
    const parts = path.split('/');
    const inside =
      parts[0] === '' &&
      roots.includes(parts[1] ?? '') &&
      !path.includes('\0') &&
      !path.includes('\\') &&
      !parts.includes('..') &&
      !parts.includes('.');
    const place = normalize(join(this.root, path));
    if (!inside || !place.startsWith(this.root + sep))
      throw new PlatformFailure('refused', `Not a path of this phone: ${path}`);
    return place;
  }

  /** Files that only the host itself reads. */
  system(name: string): string {
    return join(this.root, 'system', name);
  }
}
