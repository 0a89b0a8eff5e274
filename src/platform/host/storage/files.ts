/*
 * Carries out file operations on the phone's paths, each of which `place` turns into a path on the
 * computer's disk or refuses. Operations that need an existing file run through `orMissing` and
 * fail with `not_found`, whereas `stat`, `list` and `size` answer absence with null, an empty list
 * and 0. Those that create something make the folders above it first.
 */
import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { appendFile, copyFile, mkdir, open, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { basename, dirname } from 'node:path';
import { PlatformFailure } from '../../contract/failure';
import type { FileEntry, FileRange, Files } from '../../contract/files';
import type { DataDirectory } from './data_directory';
import { writeWhole } from './write_file';

const missing = (error: unknown) => (error as NodeJS.ErrnoException).code === 'ENOENT';

async function orMissing<T>(path: string, work: Promise<T>): Promise<T> {
  try {
    return await work;
  } catch (error) {
    throw missing(error) ? new PlatformFailure('not_found', `There is no file ${path}`) : error;
  }
}

export function createFiles(data: DataDirectory): Files {
  const place = (path: string) => data.resolve(path);

  const entry = async (path: string): Promise<FileEntry | null> => {
    try {
      const found = await stat(place(path));
      return {
        name: basename(path),
        path,
        directory: found.isDirectory(),
        size: found.isDirectory() ? 0 : found.size,
        modified: Math.round(found.mtimeMs),
      };
    } catch (error) {
      if (missing(error)) return null;
      throw error;
    }
  };

  const list = async (path: string): Promise<FileEntry[]> => {
    let names: string[];
    try {
      names = await readdir(place(path));
    } catch (error) {
      if (missing(error)) return [];
      throw error;
    }
    // A trailing slash is dropped so that paths do not get two. An entry that vanishes between the
    // listing and its `stat` comes back as null and is left out.
    const entries = await Promise.all(names.map((name) => entry(`${path.replace(/\/$/, '')}/${name}`)));
    return entries.filter((one) => one !== null);
  };

  // Folders count as 0 in an entry, so their content is added up by recursion.
  const size = async (path: string): Promise<number> => {
    const found = await entry(path);
    if (!found) return 0;
    if (!found.directory) return found.size;
    const inside = await Promise.all((await list(path)).map((one) => (one.directory ? size(one.path) : one.size)));
    return inside.reduce((sum, one) => sum + one, 0);
  };

  return {
    read: (path, range) => orMissing(path, range ? readRange(place(path), range) : readFile(place(path))),
    readText: (path) => orMissing(path, readFile(place(path), 'utf8')),
    async write(path, content) {
      await mkdir(dirname(place(path)), { recursive: true });
      await writeWhole(place(path), content);
    },
    async append(path, content) {
      await mkdir(dirname(place(path)), { recursive: true });
      await appendFile(place(path), content);
    },
    async rename(from, to) {
      // With the target's folder in place, a missing file in the next step points to `from`, which
      // is the path the failure names.
      await mkdir(dirname(place(to)), { recursive: true });
      await orMissing(from, rename(place(from), place(to)));
    },
    async copy(from, to) {
      await mkdir(dirname(place(to)), { recursive: true });
      await orMissing(from, copyFile(place(from), place(to)));
    },
    async remove(path) {
      const target = place(path);
      await rm(target, { recursive: true, force: true });
      // The top folders are made once, when the data directory is set up, so removing one only
      // empties it.
      if (dirname(target) === data.root) await mkdir(target);
    },
    async makeDirectory(path) {
      await mkdir(place(path), { recursive: true });
    },
    stat: entry,
    list,
    size,
    md5: (path, parts = [{ offset: 0, length: Number.POSITIVE_INFINITY }], options) =>
      orMissing(path, md5Of(place(path), parts, options?.signal)),
  };
}

async function readRange(place: string, { offset: start = 0, length = Number.POSITIVE_INFINITY }: Partial<FileRange>) {
  const file = await open(place);
  try {
    // The range is cut to the file: of 10 bytes, offset 8 with length 9 gives an end of 10 and two
    // bytes, and offset 99 gives none.
    const end = Math.min((await file.stat()).size, start + length);
    const bytes = new Uint8Array(Math.max(0, end - start));
    let filled = 0;
    while (filled < bytes.length) {
      // One read may bring fewer bytes than asked for. Zero means that the file has become shorter
      // meanwhile, and the result is cut to what was filled.
      const { bytesRead } = await file.read(bytes, filled, bytes.length - filled, start + filled);
      if (bytesRead === 0) break;
      filled += bytesRead;
    }
    return bytes.subarray(0, filled);
  } finally {
    await file.close();
  }
}

/**
 * Parts are hashed in the given order as one stream; a text among them goes in as it is, between
 * the file's ranges.
 */
async function md5Of(place: string, parts: (FileRange | string)[], signal: AbortSignal | undefined): Promise<string> {
  const hash = createHash('md5');
  for (const part of parts) {
    if (typeof part === 'string') hash.update(part);
    else if (part.length > 0) {
      const { offset: start, length } = part;
      // `end` is inclusive: offset 8 with length 2 reads bytes 8 to 9. A length of 0 would put the
      // end before the start, hence the check above.
      for await (const chunk of createReadStream(place, { start, end: start + length - 1, signal }))
        hash.update(chunk as Buffer);
    }
  }
  return hash.digest('hex');
}
