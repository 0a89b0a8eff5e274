/*
 * Collects request bodies up to a byte limit and narrows headers and parsed JSON to plain types.
 */
import type { IncomingMessage } from 'node:http';

export class BodyTooLarge extends Error {}

export async function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length;
    // Checked before the part is kept; exactly `limit` bytes still pass.
    if (size > limit) throw new BodyTooLarge(`more than ${limit} bytes`);
    parts.push(part);
  }
  // A bodiless request yields an empty buffer.
  return parts.length === 1 ? parts[0]! : Buffer.concat(parts, size);
}

/**
 * `name` must be lower case, as Node keys its headers; a missing one reads as ''.
 */
export const header = (request: IncomingMessage, name: string): string => {
  const value = request.headers[name];
  return (Array.isArray(value) ? value[0] : value) ?? '';
};

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
