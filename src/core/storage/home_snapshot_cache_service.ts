import { decodeObject, isObject, type JsonObject, looseInt } from '@/domain/parse';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { LocalStorage } from './local_storage';

const freshFor = 60_000;
const staleFor = 300_000;
const prefix = 'home_snapshot_';

/** The first page of a home list as it was shown last. */
interface HomeVideoListSnapshot {
  /** As the service sent them. */
  readonly items: readonly JsonObject[];
  readonly lastId: number;
  /** New enough to do without asking the service. */
  readonly isFresh: boolean;
}

export const HomeSnapshotCacheService = {
  /** Undefined when there is none of the last five minutes. */
  async getVideoListSnapshot(key: string): Promise<HomeVideoListSnapshot | undefined> {
    const stored = await LocalStorage.get(prefix + key);
    if (stored === null) return undefined;
    const { items, last_id, time } = decodeObject(stored) ?? {};
    const age = typeof time === 'number' ? phone.now() - time : Number.NaN;
    if (Array.isArray(items) && age >= 0 && age <= staleFor)
      return { items: items.filter(isObject), lastId: looseInt(last_id) ?? 0, isFresh: age <= freshFor };
    await LocalStorage.remove(prefix + key);
    return undefined;
  },

  async saveVideoListSnapshot(key: string, items: readonly JsonObject[], lastId: number): Promise<void> {
    const snapshot = { items, last_id: lastId, time: phone.now(), fresh_ms: freshFor, stale_ms: staleFor };
    await LocalStorage.save(prefix + key, JSON.stringify(snapshot));
  },

  async clear(): Promise<void> {
    const keys = Object.keys(await host.preferences.all(prefix));
    if (keys.length > 0) await host.preferences.remove(...keys);
  },
};
