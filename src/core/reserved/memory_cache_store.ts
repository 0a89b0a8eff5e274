import type { HttpReply } from '@/platform/contract/http';

/** A stored reply. Dates are milliseconds since the epoch. */
export interface CacheObj {
  key: string;
  subKey: string;
  reply: HttpReply;
  /** Until when it answers requests; a week from now unless said otherwise. */
  maxAgeDate?: number;
  /** Until when it answers requests that failed. */
  maxStaleDate?: number;
}

const limit = 100;

/** Keeps the entries that were used last. */
export class MemoryCacheStore {
  private readonly entries = new Map<string, CacheObj>();

  get(key: string, subKey: string): CacheObj | undefined {
    const name = `${key}_${subKey}`;
    const entry = this.entries.get(name);
    if (!entry) return undefined;
    this.entries.delete(name);
    this.entries.set(name, entry);
    return entry;
  }

  set(entry: CacheObj): void {
    const name = `${entry.key}_${entry.subKey}`;
    this.entries.delete(name);
    this.entries.set(name, entry);
    if (this.entries.size > limit) this.entries.delete(this.entries.keys().next().value!);
  }

  delete(key: string, subKey?: string): void {
    if (subKey !== undefined) this.entries.delete(`${key}_${subKey}`);
    else for (const name of this.entries.keys()) if (name.startsWith(`${key}_`)) this.entries.delete(name);
  }
}
