/*
 * Turns request paths into pictures, playlists, keys and segments. `find` settles at once whether
 * a path belongs here, because `answer` must return its verdict before slow content is ready; the
 * reply follows later. Undefined content becomes a 404 and a failed promise a 500, while "not
 * ours" leaves the response untouched for the caller.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { encryptWithPair } from '../wire/cipher';
import { Films } from './films';
import { Pictures } from './pictures';
import { type Content, sendContent } from './reply';

export interface DeliveryKeys {
  discoveryKey: string;
  discoveryIv: string;
}

const YEAR = 31_536_000;
const BINARY = 'application/octet-stream';

/** Answers for the hosts of pictures, playlists and segments. */
export class Delivery {
  readonly pictures = new Pictures();
  readonly films = new Films();

  constructor(private readonly keys: DeliveryKeys) {}

  /** False, with nothing sent, when the path belongs to somebody else. */
  answer(request: IncomingMessage, response: ServerResponse, path: string): boolean {
    if (request.method !== 'GET' && request.method !== 'HEAD') return false;
    const content = this.find(path);
    if (content === 'not ours') return false;
    // Pictures and keys are there at once, playlists and segments come as promises; wrapping both
    // lets one pair of handlers reply.
    Promise.resolve(content).then(
      (found) => {
        if (found) sendContent(request, response, found);
        else response.writeHead(404, { 'content-type': 'text/plain', 'access-control-allow-origin': '*' }).end();
      },
      (error: unknown) => {
        console.error(`${path}:`, error);
        response.writeHead(500).end();
      },
    );
    return true;
  }

  private find(path: string): 'not ours' | Content | undefined | Promise<Content | undefined> {
    if (path.startsWith('/data/')) {
      const bytes = this.pictures.get(path);
      // People change their picture under an unchanged address.
      return bytes && { bytes, type: BINARY, keep: path.startsWith('/data/avatar/') ? 0 : YEAR };
    }
    const [, playlist] = /^\/m3\/([^/]+)\.m3$/.exec(path) ?? [];
    if (playlist) return this.playlist(playlist);
    const [, hash, part] = /^\/video\/([^/]+)\/(key|\d+\.m4s)$/.exec(path) ?? [];
    if (!hash || !part) return 'not ours';
    // This has to come before both branches: `key` derives a key from any text, and `segment`
    // expects a hash that exists.
    if (!this.films.has(hash)) return undefined;
    if (part === 'key') return { bytes: this.films.key(hash), type: BINARY, keep: YEAR };
    // `parseInt` stops at the dot, so `12.m4s` asks for segment 12; an index past the end gives
    // undefined and thus a 404.
    return this.films
      .segment(hash, Number.parseInt(part, 10))
      .then((bytes) => bytes && { bytes, type: BINARY, keep: YEAR });
  }

  private async playlist(hash: string): Promise<Content | undefined> {
    if (!this.films.has(hash)) return undefined;
    const { discoveryKey, discoveryIv } = this.keys;
    const s = encryptWithPair(await this.films.playlist(hash), discoveryKey, discoveryIv);
    return { bytes: Buffer.from(JSON.stringify({ s })), type: 'application/json', keep: 0 };
  }
}
