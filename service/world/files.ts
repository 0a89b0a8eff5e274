/*
 * Stores uploads in one directory and serves them by path. Pictures arrive whole and videos as a
 * stream; both are named by the MD5 of their content and then published under `/upload/`. A file
 * can also come in parts: it is started, filled and finished under a key of the caller's, and ends
 * as a path on disk without being published. Reading and serving go through the map of published
 * names, so a path from outside never reaches the disk directly.
 */
import { createHash, randomUUID } from 'node:crypto';
import {
  chmodSync,
  createReadStream,
  createWriteStream,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { open, rename, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { BodyTooLarge } from '../wire/body';

/** JPEG, PNG, GIF and WebP by their first bytes. */
const PICTURES: [RegExp, string][] = [
  [/^ffd8ff/, 'jpg'],
  [/^89504e47/, 'png'],
  [/^47494638/, 'gif'],
  [/^52494646.{8}57454250/, 'webp'],
];

/**
 * Needs an entry for each ending that a file can be published with, since `answer` looks the type
 * up without a fallback.
 */
const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  mp4: 'video/mp4',
};

interface Parts {
  file: string;
  size: number;
  /**
   * Bytes in each part except the last, which holds what is left.
   */
  chunk: number;
  /**
   * A set, so that a part sent twice counts once.
   */
  received: Set<number>;
}

/**
 * 4 GiB, for streamed videos and for uploads in parts alike.
 */
const VIDEO_LIMIT = 4 * 1024 ** 3;

/** What people upload, on disk under names of its own making. */
export class Files {
  private readonly directory: string;
  private readonly isOurs: boolean;
  /**
   * From the public path to the file's name in the directory.
   */
  private readonly names = new Map<string, string>();
  private readonly parts = new Map<string, Parts>();

  /** `keep` leaves what an earlier start has put there. */
  constructor(dataDirectory: string | undefined, keep = false) {
    this.isOurs = dataDirectory === undefined;
    this.directory = dataDirectory ? join(dataDirectory, 'service_uploads') : mkdtempSync(join(tmpdir(), 'yunfan-'));
    if (!keep) this.clear();
    // With `keep` nothing has made the directory yet on a first start.
    mkdirSync(this.directory, { recursive: true });
    // Also one that an earlier version made for everybody on this computer.
    chmodSync(this.directory, 0o700);
  }

  /** Nothing outlives the world that it belongs to. */
  clear(): void {
    rmSync(this.directory, { recursive: true, force: true });
    mkdirSync(this.directory, { recursive: true, mode: 0o700 });
    this.names.clear();
    this.parts.clear();
  }

  close(): void {
    if (this.isOurs) rmSync(this.directory, { recursive: true, force: true });
  }

  async keepPicture(bytes: Uint8Array): Promise<{ path: string; md5: string }> {
    // Twelve bytes give 24 hex digits, just what the WebP pattern needs: its mark stands at both
    // ends, with four bytes of any value between.
    const start = Buffer.from(bytes.subarray(0, 12)).toString('hex');
    const ending = PICTURES.find(([pattern]) => pattern.test(start))?.[1];
    if (!ending) throw new Refusal(Code.wrongFormat, '图片格式不支持');
    const md5 = createHash('md5').update(bytes).digest('hex');
    const name = `${md5}.${ending}`;
    // The same picture gets the same name, so a second upload only writes the same bytes again.
    await writeFile(join(this.directory, name), bytes);
    return { path: this.publish(name), md5 };
  }

  /** Streams a video to disk, so that its size costs no memory. */
  async keepVideo(request: IncomingMessage, limit = VIDEO_LIMIT): Promise<{ path: string; md5: string; file: string }> {
    // A random name for now: the final one depends on the hash, which is known only after the last
    // byte.
    const file = join(this.directory, randomUUID());
    const hash = createHash('md5');
    let size = 0;
    const measure = new Transform({
      transform(chunk: Buffer, _, done) {
        size += chunk.length;
        hash.update(chunk);
        // Counts what really arrives. An error here stops the whole pipeline at the first chunk
        // beyond the limit; exactly `limit` bytes still pass.
        done(size > limit ? new BodyTooLarge(`more than ${limit} bytes`) : null, chunk);
      },
    });
    try {
      await pipeline(request, measure, createWriteStream(file));
    } catch (error) {
      // Also when the client breaks off: no half-written video stays behind.
      rmSync(file, { force: true });
      throw error;
    }
    const md5 = hash.digest('hex');
    const name = `${md5}.mp4`;
    await rename(file, join(this.directory, name));
    return { path: this.publish(name), md5, file: join(this.directory, name) };
  }

  startParts(key: string, size: number, chunk: number): void {
    if (size < 1 || size > VIDEO_LIMIT || chunk < 1) throw new Refusal(Code.tooLarge, '文件大小不支持');
    const known = this.parts.get(key);
    // Asking again with the same sizes keeps the parts received so far, so that an upload can go
    // on after a break. Other sizes start anew.
    if (known?.size === size && known.chunk === chunk) return;
    const file = join(this.directory, randomUUID());
    // The file must exist before the first part, because `r+` in `keepPart` does not create one.
    writeFileSync(file, '');
    this.parts.set(key, { file, size, chunk, received: new Set() });
  }

  async keepPart(key: string, index: number, bytes: Uint8Array): Promise<void> {
    const parts = this.parts.get(key);
    if (!parts) throw new Refusal(Code.failed, '上传任务不存在，请重新上传');
    const start = index * parts.chunk;
    // For 25 bytes in chunks of 10, parts 0 and 1 must hold 10 bytes and part 2 the remaining 5.
    if (index < 0 || bytes.length !== Math.min(parts.chunk, parts.size - start)) {
      throw new Refusal(Code.failed, '分片大小不符');
    }
    // Writes in place without emptying the file, so parts may come in any order.
    const file = await open(parts.file, 'r+');
    try {
      await file.write(bytes, 0, bytes.length, start);
    } finally {
      await file.close();
    }
    // Only after the write has succeeded; a part that failed is still missing and can be sent
    // again.
    parts.received.add(index);
  }

  /** Gives the whole file. */
  finishParts(key: string): string {
    const parts = this.parts.get(key);
    // 25 bytes in chunks of 10 need 3 parts.
    if (!parts || parts.received.size !== Math.ceil(parts.size / parts.chunk)) {
      throw new Refusal(Code.failed, '文件不完整，请继续上传');
    }
    // From here on the caller looks after the file, and the key is free for another upload.
    this.parts.delete(key);
    return parts.file;
  }

  read(path: string): Buffer | undefined {
    const name = this.names.get(path);
    return name ? readFileSync(join(this.directory, name)) : undefined;
  }

  /** Serves an uploaded file; false when the path is not one. */
  answer(request: IncomingMessage, response: ServerResponse, path: string): boolean {
    const name = this.names.get(path);
    if (!name || (request.method !== 'GET' && request.method !== 'HEAD')) return false;
    const file = join(this.directory, name);
    const { size } = statSync(file);
    const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
    // A range without a start, or one that starts beyond the end, is not followed: the whole file
    // goes out with status 200.
    const isPart = first !== '' && Number(first) < size;
    const start = isPart ? Number(first) : 0;
    // Both ends are inclusive: `bytes=100-999` of a file of 500 bytes ends at 499 and has 400
    // bytes.
    const end = isPart && last !== '' ? Math.min(Number(last), size - 1) : size - 1;
    response.writeHead(isPart ? 206 : 200, {
      'content-type': TYPES[name.slice(name.lastIndexOf('.') + 1)]!,
      'content-length': end - start + 1,
      'accept-ranges': 'bytes',
      'access-control-allow-origin': '*',
      'x-content-type-options': 'nosniff',
      ...(isPart && { 'content-range': `bytes ${start}-${end}/${size}` }),
    });
    // An empty file has no last byte: `end` would be -1, and there is nothing to stream.
    if (request.method === 'HEAD' || size === 0) response.end();
    else pipeline(createReadStream(file, { start, end }), response).catch(() => response.destroy());
    return true;
  }

  private publish(name: string): string {
    const path = `/upload/${name}`;
    this.names.set(path, name);
    return path;
  }
}
