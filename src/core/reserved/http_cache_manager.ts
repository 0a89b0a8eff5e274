import type { Interceptor, NetRequest } from '@/core/network/http_types';
import type { HttpReply } from '@/platform/contract/http';
import { CacheManager } from './cache_manager';

/** Only a request with these takes part. */
export interface CacheOptions {
  cache?: {
    /** Always ask the server; its reply is stored all the same. */
    forceRefresh?: boolean;
    /** In place of the address. */
    primaryKey?: string;
    /** In place of the body and the query. */
    subKey?: string;
    /** Milliseconds for which the stored reply answers requests. */
    maxAge?: number;
    /** Milliseconds for which it answers requests that fail. */
    maxStale?: number;
  };
}

/** Answers from earlier replies; the answer then says so in this header. */
export const cacheSourceHeader = 'cache_header_key_data_source';

export class HttpCacheManager {
  static readonly instance = new HttpCacheManager();

  constructor(private readonly manager = new CacheManager()) {}

  readonly interceptor: Interceptor = async (request, next, options) => {
    const { cache } = request;
    if (!cache) return next(request, options);
    const keys = keysOf(request);
    const fresh = cache.forceRefresh ? undefined : this.manager.pullFromCacheBeforeMaxAge(...keys);
    if (fresh) return fromCache(fresh.reply);
    try {
      const reply = await next(request, options);
      const [key, subKey] = keys;
      const after = (duration?: number) => (duration === undefined ? undefined : Date.now() + duration);
      const dates = { maxAgeDate: after(cache.maxAge), maxStaleDate: after(cache.maxStale) };
      this.manager.pushToCache({ key, subKey, reply, ...dates });
      return reply;
    } catch (error) {
      const stale = this.manager.pullFromCacheBeforeMaxStale(...keys);
      if (stale) return fromCache(stale.reply);
      throw error;
    }
  };
}

function keysOf({ url, method, body, cache }: NetRequest): [string, string] {
  const { host, pathname, search } = new URL(url);
  const sent = typeof body === 'string' ? body : JSON.stringify(body ?? null);
  return [
    `${method ?? 'POST'}-${cache?.primaryKey || host + pathname}`,
    cache?.subKey ?? `${sent}_${search.replace('?', '')}`,
  ];
}

const fromCache = (reply: HttpReply): HttpReply => ({
  ...reply,
  headers: { ...reply.headers, [cacheSourceHeader]: 'from_cache' },
});
