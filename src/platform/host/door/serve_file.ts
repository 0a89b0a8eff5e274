/*
 * Answers a request for one file from the disk, with content type, caching by tag and single byte
 * ranges. One `stat` gives the size and time from which the tag, the range and the length are all
 * worked out, before the file is opened. Each outcome other than a body (404, 304, 416, HEAD, an
 * empty file) ends the response early, so the stream starts only when there are bytes to send.
 * Callers resolve and check the path themselves; here it is used as it comes.
 */
import { createReadStream, type Stats } from 'node:fs';
import { open, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname } from 'node:path';
import { pipeline } from 'node:stream/promises';

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.m3u8': 'application/vnd.apple.mpegurl',
  '.m4s': 'video/iso.segment',
  '.map': 'application/json',
  '.mov': 'video/quicktime',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ts': 'video/mp2t',
  '.wasm': 'application/wasm',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

export const contentType = (path: string): string => types[extname(path).toLowerCase()] ?? 'application/octet-stream';

/** Sends a file or the part of it that the request's range names. */
export async function serveFile(
  request: IncomingMessage,
  response: ServerResponse,
  place: string,
  headers: Record<string, string> = {},
): Promise<void> {
  let found: Stats;
  try {
    found = await stat(place);
    if (!found.isFile()) throw new Error('not a file');
  } catch {
    response.writeHead(404).end();
    return;
  }
  const tag = `"${found.size.toString(16)}-${Math.round(found.mtimeMs).toString(16)}"`;
  // The caller's headers come last and so win: the built page replaces `no-cache` with its own
  // `max-age`.
  const head: Record<string, string | number> = {
    'content-type': contentType(place),
    'accept-ranges': 'bytes',
    'cache-control': 'no-cache',
    etag: tag,
    ...headers,
  };
  if (request.headers['if-none-match'] === tag) {
    response.writeHead(304, head).end();
    return;
  }
  // A part of another version than the one that was begun would be worthless.
  const unchanged = request.headers['if-range'] === undefined || request.headers['if-range'] === tag;
  const range = unchanged ? parseRange(request.headers.range, found.size) : null;
  if (range === 'unsatisfiable') {
    response.writeHead(416, { 'content-range': `bytes */${found.size}` }).end();
    return;
  }
  const { start, end } = range ?? { start: 0, end: found.size - 1 };
  // `end` is inclusive, hence the one more; an empty file has `end` -1 and so length 0.
  head['content-length'] = end - start + 1;
  if (range) head['content-range'] = `bytes ${start}-${end}/${found.size}`;
  if (request.method === 'HEAD' || found.size === 0) {
    response.writeHead(range ? 206 : 200, head).end();
    return;
  }
  // Opened before the head is sent, so that a file removed meanwhile is a 404 and not a broken reply.
  const file = await open(place).catch(() => null);
  if (!file) {
    response.writeHead(404).end();
    return;
  }
  response.writeHead(range ? 206 : 200, head);
  // The head is out by now, so a failure can no longer become a status; a reader that leaves
  // midway ends here quietly too.
  await pipeline(createReadStream('', { fd: file, start, end }), response).catch(() => {});
}

/** The one range that a header names; null where there is none, or none that makes sense. */
function parseRange(header: string | undefined, size: number): { start: number; end: number } | 'unsatisfiable' | null {
  // Several ranges in one header do not match, and the whole file is sent with 200.
  const match = header?.match(/^bytes=(\d*)-(\d*)$/);
  if (!match || (match[1] === '' && match[2] === '')) return null;
  const [first, last] = [match[1], match[2]].map((text) => (text === '' ? undefined : Number(text)));
  // `bytes=-200` means the last 200 bytes: 800 to 999 of 1000. Asking for more than there is
  // starts at 0.
  if (first === undefined) return last === 0 ? 'unsatisfiable' : { start: Math.max(0, size - last!), end: size - 1 };
  if (last !== undefined && last < first) return null;
  // Of 1000 bytes, `bytes=900-5000` is cut to 900-999, while `bytes=1000-` gets a 416.
  return first >= size ? 'unsatisfiable' : { start: first, end: Math.min(last ?? size - 1, size - 1) };
}
