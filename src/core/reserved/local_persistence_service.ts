import { decodeObject, int, type RecordOf, record, text } from '@/domain/parse';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { LocalStorage } from '../storage/local_storage';

const metadataKey = '_cache_metadata';
const prefix = 'cache_';
/** Characters of all values together. */
const limit = 2_000_000;

const entry = record({
  size: int,
  time: int, // ms; when it was stored
  expires: int.or(null), // ms; null: never
  tag: text,
});
type CacheEntry = RecordOf<typeof entry>;

interface CacheOptions {
  /** In seconds; without it the value stays until there is no more room. */
  expiry?: number;
  /** Names a group of values, which can be dropped together. */
  tag?: string;
}

/** What the client keeps for a while and can do without. When there is too much of it, the oldest goes. */
export class LocalPersistenceService {
  static readonly instance = new LocalPersistenceService();
  private readonly entries = new Map<string, CacheEntry>();
  private opening: Promise<void> | undefined;

  /** Opens the store; a failure leaves it to the next call. */
  init(): Promise<void> {
    this.opening ??= this.open().catch((error: unknown) => {
      this.opening = undefined;
      throw error;
    });
    return this.opening;
  }

  /** The value as it was stored; undefined when it is not there, too old or unreadable. */
  async get(key: string): Promise<unknown> {
    await this.init();
    const known = this.entries.get(key);
    if (!known) return undefined;
    if (known.expires === null || known.expires > phone.now()) {
      try {
        return JSON.parse((await LocalStorage.get(prefix + key)) ?? '');
      } catch {
        // Whatever it was, it can be had again.
      }
    }
    await this.remove(key);
    return undefined;
  }

  async set(key: string, value: unknown, { expiry, tag = '' }: CacheOptions = {}): Promise<void> {
    await this.init();
    const stored = JSON.stringify(value);
    const time = phone.now();
    this.entries.delete(key);
    this.entries.set(key, {
      size: stored.length,
      time,
      expires: expiry === undefined ? null : time + expiry * 1000,
      tag,
    });
    await Promise.all([LocalStorage.save(prefix + key, stored), this.makeRoom()]);
  }

  remove(key: string): Promise<void> {
    return this.drop((one) => one === key);
  }

  removeTagged(tag: string): Promise<void> {
    return this.drop((_, known) => known.tag === tag);
  }

  private async open(): Promise<void> {
    const stored = decodeObject(await LocalStorage.get(metadataKey)) ?? {};
    for (const [key, value] of Object.entries(stored)) {
      try {
        this.entries.set(key, entry.fromJson(value));
      } catch {
        // Counted as unknown, and removed below.
      }
    }
    const values = Object.keys(await host.preferences.all(prefix));
    const unknown = values.filter((key) => !this.entries.has(key.slice(prefix.length)));
    if (unknown.length > 0) await host.preferences.remove(...unknown);
  }

  private async drop(test: (key: string, known: CacheEntry) => boolean): Promise<void> {
    await this.init();
    const dropped = [...this.entries].filter(([key, known]) => test(key, known)).map(([key]) => key);
    if (dropped.length === 0) return;
    for (const key of dropped) this.entries.delete(key);
    await Promise.all([host.preferences.remove(...dropped.map((key) => prefix + key)), this.saveMetadata()]);
  }

  /** Entries stand in the order in which they were stored; the newest stays whatever its size. */
  private async makeRoom(): Promise<void> {
    let total = [...this.entries.values()].reduce((sum, { size }) => sum + size, 0);
    const gone: string[] = [];
    for (const [key, { size }] of this.entries) {
      if (total <= limit || gone.length === this.entries.size - 1) break;
      gone.push(key);
      total -= size;
    }
    if (gone.length > 0) await this.drop((key) => gone.includes(key));
    else await this.saveMetadata();
  }

  private async saveMetadata(): Promise<void> {
    await LocalStorage.save(metadataKey, JSON.stringify(Object.fromEntries(this.entries)));
  }
}
