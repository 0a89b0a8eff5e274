/*
 * Answers the player's HTTP requests for one downloaded film, taking playlist and segments from a
 * memory cache first and from the disk otherwise. serveHlsDirectory must name the directory
 * beforehand; without one, as after clear, requests get a 404. Once a segment has been sent,
 * preloadCache reads the other files ahead in the background. A segment that is absent or does not
 * pass isFilm is fetched again through mend before the player gets an answer.
 */
import { readdir, readFile, rm, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join, normalize, sep } from 'node:path';
import { lostStatus } from '../../contract/streams';
import type { Route } from '../create_host';
import { isFilm } from '../playback/film_format';

const mostCached = 200 * 2 ** 20;
const prefix = '/_host/offline/';

const typeOf = (name: string) =>
  name.endsWith('.m3u8')
    ? 'application/vnd.apple.mpegurl'
    : name.endsWith('.ts')
      ? 'video/MP2T'
      : 'application/octet-stream';

/** Serves one downloaded film to the player as a stream, from memory as far as that reaches. */
export class OfflineHlsServer {
  readonly route: Route = { prefix, serve: (request, response, path) => this.handleRequest(request, response, path) };
  private directory: string | undefined;
  private cache = new Map<string, Uint8Array>();
  private cacheSize = 0;
  private isFilling = false;

  /** `mend` brings a segment once more that is damaged or gone. */
  constructor(private readonly mend: (directory: string, at: number) => Promise<Uint8Array | undefined>) {}

  /** The address of the directory's playlist; null when it has none. */
  async serveHlsDirectory(directory: string): Promise<string | null> {
    if (!(await stat(join(directory, 'index.m3u8')).catch(() => null))) return null;
    // The cache is keyed by bare file names, which can repeat from film to film, so it must be
    // empty before another directory takes over.
    this.clear();
    this.directory = directory;
    return `${prefix}index.m3u8`;
  }

  clear(): void {
    this.directory = undefined;
    this.cache = new Map();
    this.cacheSize = 0;
    this.isFilling = false;
  }

  /** Begins once the film does, so that nothing stands before its first picture. */
  private async preloadCache(directory: string): Promise<void> {
    // Many segments finish during a film, but one run is enough; clear lifts this latch for the
    // next film.
    if (this.isFilling) return;
    this.isFilling = true;
    // Numeric order puts segment_2.ts before segment_10.ts, so memory fills in the order of the
    // numbers.
    const numbers = new Intl.Collator('en', { numeric: true });
    for (const name of (await readdir(directory)).sort(numbers.compare)) {
      // Checked before each file, because the film may have been changed or cleared while the last
      // read was awaited.
      if (this.directory !== directory || this.cacheSize >= mostCached) return;
      if (/\.(?:m3u8|ts)$/.test(name) && !this.cache.has(name)) this.keep(name, await readFile(join(directory, name)));
    }
  }

  private keep(name: string, bytes: Uint8Array): void {
    // A file that would pass the limit is skipped, not traded for an older one: at 199 MiB a file
    // of 2 MiB stays out, while one of 1 MiB still fits.
    if (this.cache.has(name) || this.cacheSize + bytes.length > mostCached) return;
    this.cache.set(name, bytes);
    this.cacheSize += bytes.length;
  }

  private async handleRequest(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const { directory } = this;
    const name = path.slice(prefix.length);
    const say = (status: number, text: string) =>
      void response.writeHead(status, { 'content-type': 'text/plain' }).end(text);
    if (!directory) return say(404, 'No HLS directory configured');
    try {
      // The group is text, so the "0" of segment_0.ts is truthy and still counts as a segment.
      const segment = /^segment_(\d+)\.ts$/.exec(name)?.[1];
      if (segment && request.method === 'DELETE') {
        this.cache.delete(name);
        await rm(join(directory, name), { force: true });
        return void response.writeHead(204).end();
      }
      let body = this.cache.get(name) ?? (await this.read(directory, name));
      if (segment && !(body && isFilm(body))) {
        body = await this.mend(directory, Number(segment)).catch(() => undefined);
        if (!body) return void response.writeHead(lostStatus, { 'cache-control': 'no-store' }).end();
        // Another film may have been set while mend was awaited, and these bytes must not land in
        // its cache.
        if (this.directory === directory) this.cache.set(name, body);
      }
      if (!body) return say(404, `File Not Found: ${name}`);
      if (name.endsWith('.ts')) response.once('finish', () => void this.preloadCache(directory).catch(() => {}));
      const headers = { 'Content-Type': typeOf(name), 'Accept-Ranges': 'bytes', 'Cache-Control': 'no-store' };
      const range = request.headers.range?.match(/^bytes=(\d*)-?(\d*)/);
      if (!range) {
        response.writeHead(200, { ...headers, 'Content-Length': body.length }).end(body);
        return;
      }
      // For a body of 1000 bytes, bytes=100-199 sends 100 bytes, and bytes=100- runs on to byte
      // 999, which makes 900.
      const start = Number(range[1]);
      const end = range[2] ? Number(range[2]) : body.length - 1;
      if (start > end + 1 || end >= body.length) throw new RangeError('No such bytes');
      response
        .writeHead(206, {
          ...headers,
          'Content-Range': `bytes ${start}-${end}/${body.length}`,
          'Content-Length': end - start + 1,
        })
        .end(body.subarray(start, end + 1));
    } catch {
      say(500, 'Internal Server Error');
    }
  }

  /** Undefined for what is not there, and for whatever lies elsewhere. */
  private async read(directory: string, name: string): Promise<Uint8Array | undefined> {
    const place = normalize(join(directory, name));
    // normalize has resolved any ".." by now, and the added separator keeps a sibling such as
    // film2 from passing for film.
    if (!place.startsWith(directory + sep)) return undefined;
    const found = await stat(place).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const bytes = await readFile(place);
    this.keep(name, bytes);
    return bytes;
  }
}
