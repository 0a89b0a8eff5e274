import type { CallOptions } from '../../contract/call';
import { PlatformFailure } from '../../contract/failure';
import type { HttpClient, HttpOptions } from '../../contract/http';
import { decryptBlock } from '../ciphers/decrypt_block';
import { isDiskFull } from '../storage/disk_full';
import { ContentHosts } from './content_hosts';
import { isFilm } from './film_format';
import type { KeptFiles } from './kept_files';
import type { Part, Place } from './playlist';

/** Milliseconds without a byte after which a host is not waited for any more: somebody watches, or nobody does. */
const patience = { playing: 8_000, keeping: 30_000 };
const mostKeys = 256;
const mostGivers = 1_000;
const refusedFor = 600_000;

interface Load {
  bytes: Promise<Uint8Array>;
  waiting: number;
  cancel: AbortController;
}

/** Gives the plain bytes of a playlist's parts: from the disk, or from whichever content host answers. */
export class PartLoader {
  private readonly running = new Map<string, Load>();
  private readonly keys = new Map<string, Promise<Uint8Array>>();
  private readonly hosts: ContentHosts;
  /** Who gave the parts that came last, and whose did not play. */
  private readonly givers = new Map<string, string>();
  private readonly refused = new Map<string, number>();

  private tellDiskFull = () => {};
  /** Resolves when the disk has no more room for what plays. */
  readonly diskFull = new Promise<void>((resolve) => {
    this.tellDiskFull = resolve;
  });

  constructor(
    http: HttpClient,
    private readonly kept: KeptFiles,
  ) {
    this.hosts = new ContentHosts(http);
  }

  /** Two who want the same part share one request; it is given up when neither wants it any more. */
  async load(part: Part, { signal }: CallOptions = {}): Promise<Uint8Array> {
    const id = nameOf(part);
    const shared = this.running.get(id) ?? this.begin(id, part);
    shared.waiting++;
    const leave = () => {
      if (--shared.waiting > 0) return;
      this.running.delete(id);
      shared.cancel.abort();
    };
    if (signal?.aborted) leave();
    signal?.addEventListener('abort', leave, { once: true });
    try {
      return await shared.bytes;
    } finally {
      signal?.removeEventListener('abort', leave);
    }
  }

  /** For whoever keeps the part elsewhere: from the disk where it is there, else fetched and not kept here. */
  async take(part: Part, { signal }: CallOptions = {}): Promise<Uint8Array> {
    return (await this.findKept(part)) ?? this.fetchPlain(part, patience.keeping, signal);
  }

  /** No player can make anything of it: it is not kept, and not taken from the same host again for a while. */
  async refuse({ path }: Part): Promise<void> {
    await this.kept.remove(path);
    const giver = this.givers.get(path);
    if (giver !== undefined) this.refused.set(giver + path, Date.now());
  }

  /** Whether a host has one of these parts, without fetching it. */
  haveAny(parts: readonly Part[], signal?: AbortSignal): Promise<boolean> {
    const urls = parts.flatMap(({ hosts, path }) => hosts.map((host) => host + path));
    return this.hosts.haveAny(urls, signal);
  }

  private begin(id: string, part: Part): Load {
    const cancel = new AbortController();
    const load: Load = { bytes: this.find(part, cancel.signal), waiting: 0, cancel };
    const end = () => {
      if (this.running.get(id) === load) this.running.delete(id);
    };
    load.bytes.then(end, end);
    this.running.set(id, load);
    return load;
  }

  private async find(part: Part, signal: AbortSignal): Promise<Uint8Array> {
    const found = await this.findKept(part);
    if (found) return found;
    const bytes = await this.fetchPlain(part, patience.playing, signal);
    // The player need not wait for the disk.
    if (part.lasting) this.kept.write(part.path, bytes).catch((error) => isDiskFull(error) && this.tellDiskFull());
    return bytes;
  }

  /** What lies there may be older than the care that is taken with it now. */
  private async findKept(part: Part): Promise<Uint8Array | undefined> {
    const found = part.lasting ? await this.kept.read(part.path) : undefined;
    return found && isFilm(found) ? found : undefined;
  }

  private async fetchPlain({ hosts, path, key }: Part, receive: number, signal?: AbortSignal): Promise<Uint8Array> {
    const attempt = async (host: string, options: HttpOptions) => {
      const [data, secret] = await Promise.all([
        this.hosts.fetch(host + path, receive, options),
        key && this.key(key.place, host),
      ]);
      // Some services name a key and send plain film.
      const plain = key && secret && !isFilm(data) ? decrypted(data, secret, key.iv) : data;
      if (plain && isFilm(plain)) {
        this.givers.set(path, host);
        if (this.givers.size > mostGivers) this.givers.delete(this.givers.keys().next().value!);
        return plain;
      }
      // It may be the key that is damaged.
      if (key) this.keys.delete(host + key.place.path);
      throw new PlatformFailure('bad_response', 'This is no piece of film');
    };
    const isRefused = (host: string) => Date.now() - (this.refused.get(host + path) ?? 0) < refusedFor;
    const willing = hosts.filter((host) => !isRefused(host));
    if (willing.length === 0) throw new PlatformFailure('bad_response', 'Nobody gives a piece that plays');
    return this.hosts.ask(willing, attempt, signal);
  }

  /** Comes from the host whose pieces it opens, if that has it. */
  private key({ hosts, path }: Place, host: string): Promise<Uint8Array> {
    const id = host + path;
    let key = this.keys.get(id);
    if (!key) {
      const order = hosts.toSorted((a, b) => Number(b === host) - Number(a === host));
      key = this.hosts.ask(order, (from, options) => this.hosts.fetch(from + path, patience.keeping, options));
      this.keys.set(id, key);
      key.catch(() => this.keys.delete(id));
      if (this.keys.size > mostKeys) this.keys.delete(this.keys.keys().next().value!);
    }
    return key;
  }
}

function decrypted(data: Uint8Array, key: Uint8Array, iv: Uint8Array): Uint8Array | undefined {
  try {
    return decryptBlock({ data, key, iv });
  } catch {
    return undefined;
  }
}

const nameOf = ({ hosts, path, lasting }: Place) => (lasting ? path : hosts[0] + path);
