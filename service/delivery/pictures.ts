import { createCipheriv } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { avatarOf, creators, pictureName } from '../content';
import { listPictures } from './media_files';

/** A picture's key is its own name, written as often as it takes. */
function protect(name: string, plain: Uint8Array): Buffer {
  const text = Buffer.from(name);
  const cipher = createCipheriv('aes-256-cbc', Buffer.alloc(32, text), Buffer.alloc(16, text));
  return Buffer.concat([cipher.update(plain), cipher.final()]);
}

/** What "data/covers/3f2a9c1d_1.f1d" is stored and encrypted under: "3f2a9c1d". */
const protectedName = (path: string): string => path.slice(path.lastIndexOf('/') + 1).split(/[_.]/, 1)[0]!;

/** Protected pictures by name: encrypted when first asked for, then kept. */
export class Pictures {
  private readonly sources = new Map<string, string | Uint8Array>();
  private readonly ready = new Map<string, Buffer>();

  constructor() {
    const files = listPictures();
    for (const [name, file] of files) this.sources.set(pictureName(name), file);
    for (const { id, avatar } of creators) this.sources.set(protectedName(avatarOf(id)), files.get(avatar)!);
  }

  /** Adds or replaces a picture under a resource path, such as a person's new avatar. */
  add(path: string, bytes: Uint8Array): void {
    const name = protectedName(path);
    this.sources.set(name, bytes);
    this.ready.delete(name);
  }

  has(path: string): boolean {
    return this.sources.has(protectedName(path));
  }

  get(path: string): Buffer | undefined {
    const name = protectedName(path);
    const kept = this.ready.get(name);
    if (kept) return kept;
    const source = this.sources.get(name);
    if (source === undefined) return undefined;
    const bytes = protect(name, typeof source === 'string' ? readFileSync(source) : source);
    this.ready.set(name, bytes);
    return bytes;
  }
}
