/*
 * Keeps byte arrays as files in one directory and drops files once their sum passes a limit. A map
 * from hashed file name to length, filled once from the directory, is both index and order of use:
 * a successful read or a write moves an entry to its end, and clearing starts at its front. The
 * size field is the sum of the map's values, so the two must change together.
 */
import { createHash } from 'node:crypto';
import { readdir, readFile, rm, stat, utimes } from 'node:fs/promises';
import { join } from 'node:path';
import { writeWhole } from '../storage/write_file';

/** Bytes by name on the disk; those read longest ago go when there are too many. */
export class KeptFiles {
  /** The one read longest ago first. */
  private entries: Promise<Map<string, number>> | undefined;
  private size = 0;

  constructor(
    private readonly directory: string,
    private readonly limit: number,
    /** Larger ones are not kept. */
    private readonly largest: number,
  ) {}

  async read(name: string): Promise<Uint8Array | undefined> {
    const entries = await this.list();
    const file = fileName(name);
    const size = entries.get(file);
    if (size === undefined) return undefined;
    const bytes = await readFile(join(this.directory, file)).catch(() => undefined);
    // Whoever empties the phone's temporary files need not tell us, and a torn file is no file.
    if (bytes?.length !== size) {
      this.forget(entries, file);
      return undefined;
    }
    // A Map keeps an entry's place when it is set again, so only deleting it first moves the file
    // behind the others.
    entries.delete(file);
    entries.set(file, size);
    const now = new Date();
    // The modification time carries the order of reading over to the next start, where find sorts
    // by it; a failure here costs only that order.
    utimes(join(this.directory, file), now, now).catch(() => {});
    return bytes;
  }

  async write(name: string, bytes: Uint8Array): Promise<void> {
    if (bytes.length > this.largest) return;
    const entries = await this.list();
    const file = fileName(name);
    await writeWhole(join(this.directory, file), bytes);
    // A name written again gives back its old length first, or size would count it twice.
    this.forget(entries, file);
    entries.set(file, bytes.length);
    this.size += bytes.length;
    for (const oldest of entries.keys()) {
      if (this.size <= this.limit) break;
      this.forget(entries, oldest);
      await rm(join(this.directory, oldest), { force: true });
    }
  }

  async remove(name: string): Promise<void> {
    const file = fileName(name);
    this.forget(await this.list(), file);
    await rm(join(this.directory, file), { force: true });
  }

  private forget(entries: Map<string, number>, file: string): void {
    this.size -= entries.get(file) ?? 0;
    entries.delete(file);
  }

  private list(): Promise<Map<string, number>> {
    // The promise itself is stored, so callers that come during the first reading share it and
    // size is summed once.
    this.entries ??= this.find();
    return this.entries;
  }

  private async find(): Promise<Map<string, number>> {
    const names = await readdir(this.directory).catch(() => []);
    const found = await Promise.all(
      names.map(async (file) => ({ file, ...(await stat(join(this.directory, file)).catch(() => undefined)) })),
    );
    const entries = new Map<string, number>();
    for (const { file, size = 0 } of found.sort((a, b) => (a.mtimeMs ?? 0) - (b.mtimeMs ?? 0))) {
      entries.set(file, size);
      this.size += size;
    }
    return entries;
  }
}

const fileName = (name: string) => createHash('sha1').update(name).digest('hex');
