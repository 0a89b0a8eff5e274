import type { IncomingMessage } from 'node:http';
import { Transform, type TransformCallback } from 'node:stream';
import { createBrotliDecompress, createGunzip, createInflate } from 'node:zlib';
import type { GuestFacts } from '../../guest/messages';

const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;');

export const scriptElement = (facts: GuestFacts): string =>
  `<script src="/_guest/script.js" data-facts="${escaped(JSON.stringify(facts))}"></script>`;

/** Everything that may stand before a page's first element; without its doctype a page is drawn by older rules. */
const head = /^(?:ï»¿)?(?:\s|<!--[\s\S]*?-->)*(?:<!doctype[^>]*>)?/i;

/** The page with our script before its own. */
export class WithScript extends Transform {
  private start: Buffer | undefined = Buffer.alloc(0);

  constructor(private readonly script: string) {
    super();
  }

  override _transform(chunk: Buffer, _: BufferEncoding, done: TransformCallback): void {
    if (this.start) {
      this.start = Buffer.concat([this.start, chunk]);
      if (this.start.length >= 2048) this.release();
    } else this.push(chunk);
    done();
  }

  override _flush(done: TransformCallback): void {
    this.release();
    done();
  }

  private release(): void {
    if (!this.start) return;
    // Byte for byte, whatever the page's own encoding is.
    const text = this.start.toString('latin1');
    const at = head.exec(text)?.[0].length ?? 0;
    this.push(Buffer.concat([this.start.subarray(0, at), Buffer.from(this.script), this.start.subarray(at)]));
    this.start = undefined;
  }
}

/** The answer's body as plain bytes. */
export function unpacked(reply: IncomingMessage): NodeJS.ReadableStream {
  const encoding = reply.headers['content-encoding'];
  if (encoding === 'gzip') return reply.pipe(createGunzip());
  if (encoding === 'br') return reply.pipe(createBrotliDecompress());
  if (encoding === 'deflate') return reply.pipe(createInflate());
  return reply;
}
