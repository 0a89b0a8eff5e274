import type { CallOptions } from '../../contract/call';
import { PlatformFailure } from '../../contract/failure';
import type { HttpClient } from '../../contract/http';
import { decryptBlock } from '../ciphers/decrypt_block';
import { isDiskFull } from '../storage/disk_full';
import type { KeptFiles } from './kept_files';
import type { Part, Place } from './playlist';

/** Milliseconds without a byte after which another host is asked. */
const patience = { connect: 4_000, receive: 6_000 };
/** A host that failed is asked last for so long. */
const avoidedFor = 60_000;
const mostKeys = 256;

interface Load {
  bytes: Promise<Uint8Array>;
  waiting: number;
  cancel: AbortController;
}

/** Gives the plain bytes of a playlist's parts: from the disk, or from whichever content host answers. */
export class PartLoader {
  private readonly running = new Map<string, Load>();
  private readonly keys = new Map<string, Promise<Uint8Array>>();
  private readonly failed = new Map<string, number>();

  private tellDiskFull = () => {};
  /** Resolves when the disk has no more room for what plays. */
  readonly diskFull = new Promise<void>((resolve) => {
    this.tellDiskFull = resolve;
  });

  constructor(
    private readonly http: HttpClient,
    private readonly kept: KeptFiles,
  ) {}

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
    return (part.lasting && (await this.kept.read(part.path))) || this.fetchPlain(part, signal);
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
    const found = part.lasting && (await this.kept.read(part.path));
    if (found) return found;
    const bytes = await this.fetchPlain(part, signal);
    // The player need not wait for the disk.
    if (part.lasting) this.kept.write(part.path, bytes).catch((error) => isDiskFull(error) && this.tellDiskFull());
    return bytes;
  }

  private async fetchPlain(part: Part, signal?: AbortSignal): Promise<Uint8Array> {
    const [data, key] = await Promise.all([this.fetch(part, signal), part.key && this.key(part.key.place)]);
    if (!part.key || !key) return data;
    try {
      return decryptBlock({ data, key, iv: part.key.iv });
    } catch (error) {
      // Some services name a key and send plain film.
      if (isFilm(data)) return data;
      throw error;
    }
  }

  private key(place: Place): Promise<Uint8Array> {
    const id = nameOf(place);
    let key = this.keys.get(id);
    if (!key) {
      key = this.fetch(place);
      this.keys.set(id, key);
      key.catch(() => this.keys.delete(id));
      if (this.keys.size > mostKeys) this.keys.delete(this.keys.keys().next().value!);
    }
    return key;
  }

  private async fetch({ hosts, path }: Place, signal?: AbortSignal): Promise<Uint8Array> {
    const isAvoided = (host: string) => Date.now() - (this.failed.get(host) ?? 0) < avoidedFor;
    let failure: unknown;
    for (const host of hosts.toSorted((a, b) => Number(isAvoided(a)) - Number(isAvoided(b)))) {
      try {
        const request = { url: host + path, answer: 'bytes', timeouts: patience } as const;
        const { status, bytes } = await this.http.request(request, { signal });
        if (status === 200 && bytes) return bytes;
        failure = new PlatformFailure('bad_response', `A content host answered ${status}`, status);
        // It is well, it only lacks this file.
        if (status < 500) continue;
      } catch (error) {
        if (signal?.aborted) throw error;
        failure = error;
      }
      this.failed.set(host, Date.now());
    }
    throw failure;
  }
}

const boxes = new Set(['styp', 'ftyp', 'moof', 'moov', 'sidx']);

/** Whether bytes begin like a transport stream or fragmented MP4. */
const isFilm = (data: Uint8Array): boolean =>
  (data[0] === 0x47 && data[188] === 0x47) || boxes.has(Buffer.from(data.subarray(4, 8)).toString('latin1'));

const nameOf = ({ hosts, path, lasting }: Place) => (lasting ? path : hosts[0] + path);
