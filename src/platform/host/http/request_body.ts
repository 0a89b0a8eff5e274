/*
 * Turns the body of a request into pieces that are read on demand, together with their total
 * length and the headers that describe them. The form of the body picks the way: text and bytes
 * are cut from memory, a file is streamed, and a form is put together from parts that each take
 * one of those two ways. The length is settled beforehand, while files are opened for reading only
 * once content() is consumed.
 */
import { randomBytes } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { HttpBody, HttpPart } from '../../contract/http';
import type { DataDirectory } from '../storage/data_directory';

export const usualPiece = 64 * 1024;

/** A body in pieces, so that a large one never lies in memory as a whole. */
interface Pieces {
  length: number;
  headers: Record<string, string>;
  content(): AsyncIterable<Uint8Array> | Iterable<Uint8Array>;
}

export async function toPieces(body: HttpBody, data: DataDirectory): Promise<Pieces> {
  if (typeof body === 'string' || body instanceof Uint8Array) {
    const bytes = typeof body === 'string' ? Buffer.from(body) : body;
    return { length: bytes.byteLength, headers: {}, content: () => cut(bytes) };
  }
  if ('file' in body) return { headers: {}, ...(await filePieces(data.resolve(body.file), body)) };
  return multipart(body.parts, data);
}

/**
 * The pieces are views of the same memory, not copies, so the bytes must stay unchanged until they
 * are sent. 150000 bytes give 65536, 65536 and 18928; an empty body gives no piece.
 */
function* cut(bytes: Uint8Array): Iterable<Uint8Array> {
  for (let start = 0; start < bytes.byteLength; start += usualPiece) yield bytes.subarray(start, start + usualPiece);
}

async function filePieces(place: string, range: { offset?: number; length?: number; pieceSize?: number }) {
  const { offset = 0, length: wanted = Number.POSITIVE_INFINITY, pieceSize = usualPiece } = range;
  const length = Math.max(0, Math.min((await stat(place)).size - offset, wanted));
  return {
    length,
    // The end of a read stream is inclusive: offset 90 and length 10 read bytes 90 to 99. An empty
    // range would put the end before the start, which createReadStream refuses.
    content: () =>
      length === 0
        ? []
        : createReadStream(place, { start: offset, end: offset + length - 1, highWaterMark: pieceSize }),
  };
}

async function multipart(parts: HttpPart[], data: DataDirectory): Promise<Pieces> {
  const boundary = `----lumacast${randomBytes(12).toString('hex')}`;
  const pieces = await Promise.all(
    parts.map(async (part) => {
      const head = Buffer.from(`--${boundary}\r\n${headOf(part)}\r\n\r\n`);
      const inside =
        'file' in part
          ? await filePieces(data.resolve(part.file), {})
          : await toPieces('value' in part ? part.value : part.bytes, data);
      return { head, inside };
    }),
  );
  const end = Buffer.from('\r\n');
  const tail = Buffer.from(`--${boundary}--\r\n`);
  return {
    length: pieces.reduce((sum, { head, inside }) => sum + head.length + inside.length + end.length, tail.length),
    headers: { 'content-type': `multipart/form-data; boundary=${boundary}` },
    async *content() {
      for (const { head, inside } of pieces) {
        yield head;
        yield* inside.content();
        yield end;
      }
      yield tail;
    },
  };
}

function headOf(part: HttpPart): string {
  // A quote or a line break would end the quoted name early, so a"b goes out as a%22b.
  const quote = (text: string) => text.replace(/[\r\n"]/g, (char) => encodeURIComponent(char));
  const name = `content-disposition: form-data; name="${quote(part.name)}"`;
  if (!('filename' in part)) return name;
  const type = (part.type ?? 'application/octet-stream').replace(/[\r\n]/g, '');
  return `${name}; filename="${quote(part.filename)}"\r\ncontent-type: ${type}`;
}
