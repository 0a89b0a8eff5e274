import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { pictureKey } from '@/domain/protected_picture';
import type { CallOptions } from '../../contract/call';
import { PlatformFailure } from '../../contract/failure';
import type { HttpClient } from '../../contract/http';
import type { PictureCache, PictureSource, Pictures } from '../../contract/pictures';
import type { Database } from '../../contract/storage';
import type { DecryptionPool } from '../ciphers/decryption_pool';
import type { Route } from '../create_host';
import { contentType, serveFile } from '../door/serve_file';
import type { DataDirectory } from '../storage/data_directory';
import { directory, keyOf, PictureShelf } from './picture_shelf';
import { pictureType } from './picture_type';
import { Turnstile } from './turnstile';

const fetchesAtOnce = 10;
/** Those that are shown meanwhile leave the line to those that aren't. */
const renewalsAtOnce = 2;
const largestPicture = 32 * 1024 * 1024;
/** What keeps arriving is never broken off, however slow the line; only silence is. */
const timeouts = { connect: 5_000, receive: 10_000 };
/** A server that did not answer is asked last for this long. */
const restAfterFailure = 60_000;
/** Nobody is asked again so soon for what they do not have. */
const restAfterMissing = 300_000;

interface PictureOptions {
  /** Bytes on the disk. */
  largest?: number;
  now?: () => number;
}

interface Tools {
  data: DataDirectory;
  database: Database;
  http: HttpClient;
  decryption: DecryptionPool;
}

interface Fetch {
  result: Promise<string>;
  waiting: number;
  abort: AbortController;
}

const headers = {
  'content-security-policy': "sandbox; default-src 'none'",
  'x-content-type-options': 'nosniff',
};

/** The file of a name never changes. */
const lasting = { ...headers, 'cache-control': 'private, max-age=31536000, immutable' };
/** What a fresh address gives expires with the picture, and a browser numbers these addresses anew after a restart. */
const passing = { ...headers, 'cache-control': 'no-store', 'content-type': 'application/octet-stream' };

/** Fetches, decrypts and keeps pictures, and hands them to the page. */
export class PictureHouse {
  /** What the page may call. */
  readonly module: Pictures = {
    get: async (source, options) => basename(await this.get(source, options)),
    file: async (source, options) => {
      const file = await this.get(source, options);
      await this.saving.get(file);
      return file;
    },
    remove: (cache, address) => this.remove(cache, address),
    forget: async (text) => {
      for (const [file, { address }] of this.memory) if (address.includes(text)) this.drop(file);
    },
    holdInMemory: async (bytes) => {
      this.holds = bytes;
      this.trim();
    },
  };
  readonly route: Route = { prefix: '/_host/picture/', serve: (...args) => this.serve(...args) };
  private readonly shelf: PictureShelf;
  private readonly now: () => number;
  private readonly running = new Map<string, Fetch>();
  private readonly turnstiles: Record<PictureCache, Turnstile> = {
    image: new Turnstile(fetchesAtOnce),
    avatar: new Turnstile(fetchesAtOnce),
  };
  private readonly renewals = new Turnstile(renewalsAtOnce);
  private readonly renewing = new Set<string>();
  private readonly resting = new Map<string, number>();
  /** Until when what was not found counts as missing, by cache and address. */
  private readonly missing = new Map<string, number>();
  /** By file, the one that was used last at the end. */
  private readonly memory = new Map<string, { address: string; bytes: Uint8Array }>();
  /** By file, those on their way to the disk. */
  private readonly saving = new Map<string, Promise<void>>();
  private held = 0;
  private holds = 32 * 1024 * 1024;

  constructor(
    private readonly tools: Tools,
    { largest = 512 * 1024 * 1024, now = Date.now }: PictureOptions = {},
  ) {
    this.now = now;
    this.shelf = new PictureShelf(tools.data, tools.database, largest, now);
  }

  private async get(source: PictureSource, { signal }: CallOptions = {}): Promise<string> {
    const key = keyOf(source);
    let fetch = this.running.get(key);
    if (!fetch) {
      const abort = new AbortController();
      const result = this.find(source, abort.signal);
      fetch = { result, waiting: 0, abort };
      this.running.set(key, fetch);
      // Until the index knows the picture, whoever asks for it joins this fetch.
      const over = () => {
        if (this.running.get(key) === fetch) this.running.delete(key);
      };
      result.then((file) => this.saving.get(file)).then(over, over);
    }
    const joined = fetch;
    joined.waiting++;
    const leave = () => {
      if (--joined.waiting > 0) return;
      joined.abort.abort(new PlatformFailure('cancelled', 'Nobody waits for this picture'));
      if (this.running.get(key) === joined) this.running.delete(key);
    };
    signal?.addEventListener('abort', leave, { once: true });
    try {
      return await joined.result;
    } finally {
      signal?.removeEventListener('abort', leave);
    }
  }

  private async remove(cache: PictureCache, address: string): Promise<void> {
    this.missing.delete(keyOf({ cache, address }));
    const kept = await this.shelf.find({ cache, address });
    if (kept) this.drop(kept.file);
    await this.shelf.remove({ cache, address });
  }

  private async find(source: PictureSource, signal: AbortSignal): Promise<string> {
    const kept = await this.shelf.find(source);
    if (kept) {
      if (kept.expired) void this.renew(source, kept.file);
      return kept.file;
    }
    const key = keyOf(source);
    if ((this.missing.get(key) ?? 0) > this.now())
      throw new PlatformFailure('not_found', 'It was missing just now', 404);
    this.missing.delete(key);
    try {
      const picture = await this.turnstiles[source.cache].pass(() => this.fetch(source, signal), signal);
      return this.keep(source, picture);
    } catch (error) {
      if (PlatformFailure.of(error).kind === 'not_found') this.missing.set(key, this.now() + restAfterMissing);
      throw error;
    }
  }

  /** An old picture is shown at once, and looked for again behind it. */
  private async renew(source: PictureSource, file: string): Promise<void> {
    const key = keyOf(source);
    if (this.renewing.has(key)) return;
    this.renewing.add(key);
    try {
      const { signal } = new AbortController();
      const picture = await this.renewals.pass(() => this.fetch(source, signal), signal);
      // The page knows the file by its name, which a picture that is still the same keeps.
      const former = await readFile(this.tools.data.resolve(file));
      if (former.equals(picture)) await this.shelf.confirm(source);
      else await this.saving.get(this.keep(source, picture));
    } catch (error) {
      // Without a network the old picture is better than none.
      if (PlatformFailure.of(error).kind === 'not_found') await this.remove(source.cache, source.address);
    } finally {
      this.renewing.delete(key);
    }
  }

  private async fetch(source: PictureSource, signal: AbortSignal): Promise<Uint8Array> {
    const body = await this.download(source, signal);
    const picture = pictureType(body) ? body : await this.decrypt(source.address, body);
    if (!pictureType(picture)) throw new PlatformFailure('bad_response', 'What came is no picture');
    return picture;
  }

  /** Answers the picture's file, which is on its way to the disk. */
  private keep(source: PictureSource, picture: Uint8Array): string {
    const file = this.shelf.name(source, pictureType(picture)!);
    this.memory.set(file, { address: source.address, bytes: picture });
    this.held += picture.length;
    // Nobody waits for the disk, and a full one keeps nobody from seeing the picture now.
    const saved = setImmediate().then(() => this.shelf.put(source, file, picture).catch(() => {}));
    this.saving.set(
      file,
      saved.then(() => {
        this.saving.delete(file);
        this.trim();
      }),
    );
    return file;
  }

  private async decrypt(address: string, data: Uint8Array): Promise<Uint8Array> {
    try {
      return await this.tools.decryption.decrypt({ data, ...pictureKey(address) });
    } catch (error) {
      throw new PlatformFailure('bad_response', (error as Error).message);
    }
  }

  private async download({ address, backup }: PictureSource, signal: AbortSignal): Promise<Uint8Array> {
    const places = [address, ...(backup ? [backup] : [])].map(webAddress);
    const isResting = ({ origin }: URL) => (this.resting.get(origin) ?? 0) > this.now();
    places.sort((a, b) => Number(isResting(a)) - Number(isResting(b)));
    let failure: unknown;
    for (const place of places) {
      try {
        return await this.ask(place.href, signal);
      } catch (error) {
        const { kind, status } = PlatformFailure.of(error);
        if (kind === 'cancelled' || (status !== undefined && status < 500)) throw error;
        this.resting.set(place.origin, this.now() + restAfterFailure);
        failure = error;
      }
    }
    throw failure;
  }

  private async ask(url: string, signal: AbortSignal): Promise<Uint8Array> {
    const request = { url, answer: 'bytes', largest: largestPicture, timeouts } as const;
    const reply = await this.tools.http.request(request, { signal });
    if (reply.status === 200 && reply.bytes) return reply.bytes;
    const kind = reply.status === 404 || reply.status === 410 ? 'not_found' : 'bad_response';
    throw new PlatformFailure(kind, `${reply.status} for ${url}`, reply.status);
  }

  private async serve(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const asked = path.slice(this.route.prefix.length);
    if (/^\d+\/\{/.test(asked)) return this.serveFresh(response, asked.slice(asked.indexOf('/') + 1));
    if (!/^[0-9a-f]+\.[a-z]+$/.test(asked)) throw new PlatformFailure('refused', 'Not a picture');
    const file = `${directory}/${asked}`;
    const bytes = this.use(file);
    if (!bytes || request.method !== 'GET') return serveFile(request, response, this.tools.data.resolve(file), lasting);
    response.writeHead(200, { ...lasting, 'content-type': contentType(asked), 'content-length': bytes.length });
    response.end(bytes);
  }

  /**
   * Fetches the picture that a fresh address describes, for as long as somebody waits for the answer. Its head leaves
   * at once, and the browser is done with it when the picture comes; one that does not come breaks the answer off.
   */
  private async serveFresh(response: ServerResponse, described: string): Promise<void> {
    const { cache, address, backup }: PictureSource = JSON.parse(described);
    const left = new AbortController();
    response.once('close', () => left.abort());
    const source = { cache: cache === 'avatar' ? cache : 'image', address, backup } as const;
    const coming = this.get(source, { signal: left.signal });
    response.writeHead(200, passing).flushHeaders();
    const file = await coming;
    response.end(this.use(file) ?? (await readFile(this.tools.data.resolve(file))));
  }

  /** The bytes of a picture that the memory holds. */
  private use(file: string): Uint8Array | undefined {
    const held = this.memory.get(file);
    if (!held) return undefined;
    this.memory.delete(file);
    this.memory.set(file, held);
    return held.bytes;
  }

  private drop(file: string): void {
    this.held -= this.memory.get(file)?.bytes.length ?? 0;
    this.memory.delete(file);
  }

  private trim(): void {
    for (const file of this.memory.keys()) {
      if (this.held <= this.holds) return;
      if (!this.saving.has(file)) this.drop(file);
    }
  }
}

function webAddress(text: string): URL {
  const url = URL.canParse(text) ? new URL(text) : undefined;
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:')
    throw new PlatformFailure('refused', 'Not the address of a picture');
  return url;
}
