import { randomBytes } from 'node:crypto';
import { createWriteStream, readdirSync, rmSync, statSync } from 'node:fs';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';

/** Fills a new file beside the place and renames it there once it is whole: a cut-off write leaves the old content. */
async function beside(place: string, fill: (part: string) => Promise<void>, former?: string): Promise<void> {
  const directory = dirname(place);
  // A name of its own: the place's may be as long as names can be.
  const part = join(directory, `.${randomBytes(4).toString('hex')}.part`);
  await mkdir(directory, { recursive: true });
  try {
    await fill(part);
    if (former) await rename(place, former).catch(() => {});
    await rename(part, place);
  } catch (error) {
    await rm(part, { force: true });
    throw error;
  }
}

/** Removes what a program that was killed did not finish; nobody writes a small file for a minute. */
export function removeUnfinished(directory: string): void {
  for (const name of readdirSync(directory, { recursive: true, encoding: 'utf8' })) {
    if (!/\.[0-9a-f]{8}\.part$/.test(name)) continue;
    const place = join(directory, name);
    if (Date.now() - statSync(place).mtimeMs > 60_000) rmSync(place);
  }
}

/** What the file held before goes to `former`, where one is named. */
export const writeWhole = (place: string, data: Uint8Array | string, former?: string): Promise<void> =>
  beside(
    place,
    async (part) => {
      const file = await open(part, 'w', 0o600);
      try {
        await file.writeFile(data);
        await file.sync();
      } finally {
        await file.close();
      }
    },
    former,
  );

/** The same for content that arrives in pieces, at the pace of the disk. */
export const saveWhole = (place: string, content: AsyncIterable<Uint8Array>): Promise<void> =>
  beside(place, (part) => pipeline(content, createWriteStream(part, { mode: 0o600 })));
