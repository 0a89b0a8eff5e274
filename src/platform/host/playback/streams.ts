/*
 * Answers the player's requests for HLS playlists and their parts, and saves playlists to the
 * disk. A request names a source and then either index.m3u8 or a part number; the source leads to
 * a parsed playlist, and the loader gives the bytes of the part. Parsed playlists stay in open
 * together with the time their file changed, which decides whether the text is read again. Text
 * that a full disk refused stays in held and is preferred to the file. A part number is a place in
 * the parsed list, so it has a meaning only together with its source.
 */
import { once } from 'node:events';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { CallOptions } from '../../contract/call';
import { PlatformFailure } from '../../contract/failure';
import type { HttpClient } from '../../contract/http';
import {
  type ContentServers,
  damagedStatus,
  lostStatus,
  type Streams,
  savedPlaylist,
  streamAddress,
} from '../../contract/streams';
import type { Route } from '../create_host';
import type { DataDirectory } from '../storage/data_directory';
import { isDiskFull } from '../storage/disk_full';
import { writeWhole } from '../storage/write_file';
import { KeptFiles } from './kept_files';
import { PartLoader } from './part_loader';
import { type Part, type Playlist, readPlaylist } from './playlist';
import type { PublishedPlaylists } from './published_playlists';

const mebibyte = 2 ** 20;
const largestPlaylist = 8 * mebibyte;
/** Playlists that stay read: those of the players and of what comes next. */
const mostOpen = 32;
const mostHeld = 100;

const isRemote = (source: string) => /^https?:\/\//i.test(source);

/** Plays HLS through the host: the page's player meets a plain playlist and plain segments on this side only. */
export class HostStreams implements Streams {
  /**
   * In the order in which they were last parsed, not last used; the first goes when there are too
   * many. The time is 0 for remote and held playlists.
   */
  private readonly open = new Map<string, { changed: number; playlist: Playlist }>();
  /** What a full disk did not take. */
  private readonly held = new Map<string, string>();
  readonly loader: PartLoader;

  readonly route: Route = {
    prefix: '/_host/stream/',
    serve: (request, response, path) => this.serve(request, response, path),
  };

  constructor(
    private readonly data: DataDirectory,
    private readonly http: HttpClient,
    private readonly published: PublishedPlaylists,
    private readonly write = writeWhole,
  ) {
    const kept = new KeptFiles(data.resolve('/temporary/segments'), 300 * mebibyte, 50 * mebibyte);
    this.loader = new PartLoader(http, kept);
  }

  /**
   * Gives the number of plain bytes in the opening parts. The loader keeps the lasting ones, so
   * the player's own request for them can be met from the disk.
   */
  async prepare(source: string, options?: CallOptions): Promise<number> {
    const { opening } = await this.read(source);
    const parts = await Promise.all(opening.map((part) => this.loader.load(part, options)));
    return parts.reduce((sum, bytes) => sum + bytes.length, 0);
  }

  async fetch(hash: string, servers: ContentServers, options?: CallOptions): Promise<{ path: string; gone: string[] }> {
    const { playlist, gone } = await this.published.fetch(hash, servers, options);
    const path = savedPlaylist.pathOf(hash);
    await this.keep(path, playlist);
    return { path, gone };
  }

  async keep(path: string, playlist: string): Promise<void> {
    const place = this.data.resolve(path);
    // Held text is preferred to the file, so an older one left here would hide the new playlist.
    this.held.delete(path);
    try {
      await this.write(place, playlist);
    } catch (error) {
      if (!isDiskFull(error)) throw error;
      this.held.set(path, playlist);
      if (this.held.size > mostHeld) this.held.delete(this.held.keys().next().value!);
    }
    // With 0 as the known time, a file that has vanished again already is no failure, and the text
    // in hand is still opened.
    const changed = await this.changed(path, 0);
    // Two held texts both have the time 0, so if the new one cannot be parsed, the old one would
    // pass for current.
    this.open.delete(path);
    try {
      // From here on it plays, also where old playlists are being cleared away at this moment.
      this.understand(path, playlist, changed);
    } catch {
      // Whoever plays it hears what is wrong with it.
    }
  }

  async whenDiskFull({ signal }: CallOptions = {}): Promise<void> {
    // It ends in the same way for a full disk and for an abort, so the caller must look at its
    // signal to tell them apart.
    await Promise.race([this.loader.diskFull, ...(signal ? [once(signal, 'abort')] : [])]);
  }

  private async serve({ method }: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    // The source may hold slashes itself, so only the last one counts: behind the prefix,
    // 'x/y.m3u8/3' gives the source 'x/y.m3u8' and the name '3'.
    const split = path.lastIndexOf('/');
    const source = path.slice(this.route.prefix.length, split);
    const name = path.slice(split + 1);
    const gone = new AbortController();
    // This also fires after a finished answer, when no load waits for the signal any more.
    response.on('close', () => gone.abort());
    const send = (type: string, content: Uint8Array | string) =>
      response
        .writeHead(200, { 'content-type': type, 'cache-control': 'no-store', 'x-content-type-options': 'nosniff' })
        .end(content);

    try {
      if (name === 'index.m3u8') {
        // Only this request fetches a remote playlist anew. The parts use the open one, or every
        // segment would cost another request for the playlist.
        send('application/vnd.apple.mpegurl', (await this.read(source, true)).text);
        return;
      }
      // Refusing a part removes it from the disk and passes over the host that gave it, so the
      // next request for the same number asks another.
      if (method === 'DELETE') {
        const part = (await this.read(source)).parts[Number(name)];
        if (part) await this.loader.refuse(part);
        response.writeHead(204).end();
        return;
      }
      const bytes = await this.load((await this.read(source)).parts, Number(name), gone.signal);
      if (bytes) send('application/octet-stream', bytes);
      else response.writeHead(lostStatus, { 'cache-control': 'no-store' }).end();
    } catch (error) {
      if (gone.signal.aborted) return;
      const { kind, status, message } = PlatformFailure.of(error);
      // What arrived and cannot be read will be no better the next time.
      const isDamaged = kind === 'other' || (kind === 'bad_response' && status === undefined);
      // A playlist that cannot be parsed carries no status and counts as damaged, while a remote
      // one answered with 404 carries that status and becomes 502.
      const answer = kind === 'not_found' ? 404 : isDamaged ? damagedStatus : 502;
      response.writeHead(answer, { 'content-type': 'text/plain' }).end(message);
    }
  }

  /** Nothing for a piece that nobody gives although they give others: waiting for it would end the film there. */
  private async load(parts: readonly Part[], at: number, signal: AbortSignal): Promise<Uint8Array | undefined> {
    // A name that is no number arrives as NaN, finds nothing and ends as not found too.
    const part = parts[at];
    if (!part) throw new PlatformFailure('not_found', `There is no part ${at}`);
    try {
      return await this.loader.load(part, { signal });
    } catch (error) {
      const { kind, status = 0 } = PlatformFailure.of(error);
      // The pieces behind a head cannot be read without it, so its loss cannot be passed over.
      if (signal.aborted || part.isHead) throw error;
      // A 404, or bytes that are no film and so have no status, means this piece alone is lost. A
      // 503 goes on to the question whether the hosts still give anything.
      if (kind === 'bad_response' && status < 500) return undefined;
      // In a film of parts 0 to 9 without a head, the loss of part 4 leads to asking for 0, 5 and
      // 9.
      const film = parts.filter((one) => !one.isHead && one !== part);
      // The next ones may be lost as well.
      const others = film.filter((one) => [film[0], parts[at + 1], film.at(-1)].includes(one));
      // When none of the others is there either, the trouble is not this piece, and the player
      // must hear of the failure instead of skipping on.
      if (!(await this.loader.haveAny(others, signal))) throw error;
      // Whoever broke off at once may only have lost the line for a moment.
      return kind === 'receive_timeout' ? undefined : this.loader.load(part, { signal }).catch(() => undefined);
    }
  }

  private async read(source: string, anew = false): Promise<Playlist> {
    const found = this.open.get(source);
    const changed = isRemote(source) ? 0 : await this.changed(source, found?.changed);
    // A remote source has the time 0 at each call, so without anew its open playlist would be used
    // for as long as it stays.
    if (found && found.changed === changed && !(anew && isRemote(source))) return found.playlist;
    const text = isRemote(source)
      ? await this.fetchForeign(source)
      : (this.held.get(source) ?? (await readFile(this.data.resolve(source), 'utf8')));
    return this.understand(source, text, changed);
  }

  private understand(source: string, text: string, changed: number): Playlist {
    const playlist = readPlaylist(text, isRemote(source) ? source : 'file:///', streamAddress);
    // Setting a source again would leave it at its old place in the map, so it is taken out first
    // to count as the newest. Parsing comes before, so text that fails leaves the map as it was.
    this.open.delete(source);
    this.open.set(source, { changed, playlist });
    if (this.open.size > mostOpen) this.open.delete(this.open.keys().next().value!);
    return playlist;
  }

  /** A film that is on survives that its playlist is cleared away. */
  private async changed(path: string, known?: number): Promise<number> {
    // An older file may still lie at this path, and its time would say nothing about the held
    // text.
    if (this.held.has(path)) return 0;
    try {
      return (await stat(this.data.resolve(path))).mtimeMs;
    } catch {
      if (known !== undefined) return known;
      throw new PlatformFailure('not_found', `There is no playlist ${path}`);
    }
  }

  private async fetchForeign(url: string): Promise<string> {
    const timeouts = { connect: 5_000, receive: 10_000 };
    const { status, text } = await this.http.request({ url, largest: largestPlaylist, timeouts });
    // An empty answer with status 200 fails here as well and keeps its status, so it is not taken
    // for a damaged playlist.
    if (status !== 200 || !text) throw new PlatformFailure('bad_response', `The playlist answered ${status}`, status);
    return text;
  }
}
