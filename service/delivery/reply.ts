/*
 * Answers an HTTP request with bytes held in memory, whole or just the range that its Range header
 * asks for. The header is turned into offsets first, and these decide between 200, 206 and 416 and
 * what the length headers say.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';

export interface Content {
  bytes: Uint8Array;
  type: string;
  /** Seconds for which a client may keep it; 0 asks again each time. */
  keep: number;
}

/** "bytes=0-99", "bytes=100-" or "bytes=-100" as offsets, the end exclusive. */
function readRange(text: string | undefined, size: number): [start: number, end: number] | 'none' | 'bad' {
  const match = /^bytes=(\d*)-(\d*)$/.exec(text?.trim() ?? '');
  // Several ranges or another unit don't match either, and get the whole content.
  if (!match || (match[1] === '' && match[2] === '')) return 'none';
  const [first, last] = [match[1]!, match[2]!];
  // Of 1000 bytes, "bytes=-100" gives 900 to 1000 and "bytes=0-99" gives 0 to 100; "bytes=1000-"
  // starts at the end and is bad.
  const start = first === '' ? Math.max(0, size - Number(last)) : Number(first);
  const end = first === '' || last === '' ? size : Math.min(size, Number(last) + 1);
  return start < end ? [start, end] : 'bad';
}

export function sendContent(request: IncomingMessage, response: ServerResponse, { bytes, type, keep }: Content): void {
  const size = bytes.length;
  const range = readRange(request.headers.range, size);
  const headers = {
    'content-type': type,
    'accept-ranges': 'bytes',
    'access-control-allow-origin': '*',
    'cache-control': keep ? `public, max-age=${keep}` : 'no-cache',
  };
  if (range === 'bad') {
    response.writeHead(416, { ...headers, 'content-range': `bytes */${size}` }).end();
    return;
  }
  const [start, end] = range === 'none' ? [0, size] : range;
  response.writeHead(range === 'none' ? 200 : 206, {
    ...headers,
    'content-length': end - start,
    ...(range !== 'none' && { 'content-range': `bytes ${start}-${end - 1}/${size}` }),
  });
  response.end(request.method === 'HEAD' ? undefined : bytes.subarray(start, end));
}
