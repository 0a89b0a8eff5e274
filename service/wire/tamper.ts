/*
 * Replaces `write` and `end` of one response with versions that look at the rule on each call:
 * with `cut` half of the chunk goes out and the connection is destroyed, otherwise the chunk
 * passes on, altered if `damaged` is set.
 */
import type { ServerResponse } from 'node:http';
import type { Rule } from './control';

type Chunk = string | Uint8Array;

/** Spoils whatever is written to this answer from now on: breaks it off half-way, or turns bytes over. */
export function tamper(response: ServerResponse, rule: Rule): void {
  // Bound before they are replaced, or the new methods would call themselves.
  const write = response.write.bind(response) as (bytes: Buffer, done?: () => void) => boolean;
  const end = response.end.bind(response) as (bytes?: Buffer) => ServerResponse;

  const spoil = (chunk: Chunk): Buffer => {
    // A copy, so the caller's own bytes stay as they were.
    const bytes = Buffer.from(chunk as Uint8Array);
    if (rule.damaged) for (let at = 0; at < bytes.length; at += 97) bytes[at] = bytes[at]! ^ 0x55;
    return bytes;
  };
  const cutOff = (chunk: Chunk) => {
    const bytes = Buffer.from(chunk as Uint8Array);
    // Announces the full length though only half follows: of 10 bytes 5 arrive, and the client can
    // tell.
    if (!response.headersSent && !response.hasHeader('content-length')) {
      response.setHeader('content-length', bytes.length);
    }
    write(bytes.subarray(0, bytes.length >> 1), () => response.socket?.destroy());
  };

  response.write = ((chunk: Chunk) => {
    if (!rule.cut) return write(spoil(chunk));
    cutOff(chunk);
    return false;
  }) as typeof response.write;
  response.end = ((chunk?: Chunk) => {
    if (!rule.cut) return chunk === undefined ? end() : end(spoil(chunk));
    if (chunk === undefined) response.socket?.destroy();
    else cutOff(chunk);
    return response;
  }) as typeof response.end;
}
