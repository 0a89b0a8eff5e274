/*
 * Keeps replies in a memory store under hashed keys and decides by two dates whether they may
 * still be used. `pushToCache` makes sure there is a `maxAgeDate`, which the reading methods rely
 * on.
 */
import { FormatUtils } from '@/core/utils/format_utils';
import { type CacheObj, MemoryCacheStore } from './memory_cache_store';

const defaultMaxAge = 7 * 24 * 3600 * 1000;

const hash = FormatUtils.generateMD5;

/** Stored replies under a primary key and a sub key of any length. */
export class CacheManager {
  constructor(private readonly store = new MemoryCacheStore()) {}

  pushToCache(entry: CacheObj): boolean {
    const maxAgeDate = entry.maxAgeDate && entry.maxAgeDate > 0 ? entry.maxAgeDate : Date.now() + defaultMaxAge;
    // The stored copy carries the hashed keys, and so does an entry that is read back; passing
    // those to `delete` would hash them twice.
    this.store.set({ ...entry, key: hash(entry.key), subKey: hash(entry.subKey), maxAgeDate });
    return true;
  }

  pullFromCacheBeforeMaxAge(key: string, subKey: string): CacheObj | undefined {
    const entry = this.pull(key, subKey);
    return entry && entry.maxAgeDate! >= Date.now() ? entry : undefined;
  }

  pullFromCacheBeforeMaxStale(key: string, subKey: string): CacheObj | undefined {
    return this.pull(key, subKey);
  }

  /** Without a sub key, every entry of the primary key. */
  delete(key: string, subKey?: string): boolean {
    this.store.delete(hash(key), subKey === undefined ? undefined : hash(subKey));
    return true;
  }

  private pull(key: string, subKey: string): CacheObj | undefined {
    const entry = this.store.get(hash(key), hash(subKey));
    if (!entry) return undefined;
    // With an age limit of one minute and a stale limit of five, a reply two minutes old is found
    // only by `pullFromCacheBeforeMaxStale`; after six it is removed.
    const usableUntil = entry.maxStaleDate || entry.maxAgeDate!;
    if (usableUntil >= Date.now()) return entry;
    // The entry's keys are hashed already, so this goes straight to the store.
    this.store.delete(entry.key, entry.subKey);
    return undefined;
  }
}
