import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

/** What a file held before its last change, or the second copy of one that never changes. */
export const copyOf = (place: string): string => `${place}.before`;

/** Reads a file that must be whole. A damaged one is set aside, and its copy counts. */
export function readKept<T>(place: string, read: (content: Buffer) => T): T | undefined {
  for (const file of [place, copyOf(place)]) {
    if (!existsSync(file)) continue;
    try {
      return read(readFileSync(file));
    } catch {
      renameSync(file, `${file}.damaged-${Date.now()}`);
    }
  }
  return undefined;
}

/** A value that is made once and never again, since other things hang on it: it lies there twice. */
export function madeOnce(place: string, make: () => string | Buffer, isWhole: (content: Buffer) => boolean): Buffer {
  const kept = readKept(place, (content) => {
    if (!isWhole(content)) throw new Error('cut short');
    return content;
  });
  const content = kept ?? Buffer.from(make());
  for (const file of [place, copyOf(place)])
    if (!existsSync(file)) {
      writeFileSync(`${file}.part`, content, { mode: 0o600, flush: true });
      renameSync(`${file}.part`, file);
    }
  return content;
}
