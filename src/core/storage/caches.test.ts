/*
 * Runs the value cache, the home list snapshots and the keyword history against preferences kept
 * in a real file, while a simulated phone supplies the clock. Each test gets a new store and a new
 * phone, so time moves only where a test calls `setClock`. Besides the answers of the services,
 * the tests look at the keys left in the store, which shows whether a value is really gone or
 * merely no longer returned.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { LocalPersistenceService } from '@/core/reserved/local_persistence_service';
import { SearchHistoryManager } from '@/core/reserved/search_history_manager';
import type { Host } from '@/platform/contract/host';
import { host, installHost } from '@/platform/host';
import { createPreferences } from '@/platform/host/storage/preferences';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { HomeSnapshotCacheService } from './home_snapshot_cache_service';

const directory = mkdtempSync(join(tmpdir(), 'lumacast-'));
afterAll(() => rmSync(directory, { recursive: true }));

/**
 * The moment at which the tests are loaded, whatever the hour; all later times are counted from
 * it.
 */
const noon = Date.now();
let phone: SimulatedPhone;

beforeEach(() => {
  // A directory for each test, so that no value of one test is found by the next.
  const place = mkdtempSync(join(directory, 'values-'));
  installHost({ preferences: createPreferences(join(place, 'values.json')) } as Host);
  phone = createPhone();
  installPhone(phone);
  phone.setClock(noon);
});

/**
 * Sorted, so that the comparisons don't depend on the order in which the store lists its keys.
 */
const stored = async () => Object.keys(await host.preferences.all('cache_')).sort();

it('keeps values until they are too old, and survives a restart', async () => {
  const cache = new LocalPersistenceService();
  await cache.set('a', [1, 2], { expiry: 60, tag: 'video' });
  await cache.set('b', 'stays');
  await host.preferences.set('cache_stray', 'nobody knows it');

  // A second instance stands for the restart: it shares nothing with the first but the store. The
  // stray key is gone once it has read.
  const next = new LocalPersistenceService();
  expect([await next.get('a'), await next.get('b'), await stored()]).toEqual([[1, 2], 'stays', ['cache_a', 'cache_b']]);
  // The expiry counts in seconds: 61 have passed and 60 were allowed. The read also takes the old
  // value out of the store, while `b`, set without an expiry, stays.
  phone.setClock(noon + 61_000);
  expect([await next.get('a'), await stored()]).toEqual([undefined, ['cache_b']]);
  await next.set('c', 1, { tag: 'video' });
  await next.removeTagged('video');
  expect(await stored()).toEqual(['cache_b']);
});

it('drops the oldest when there is no more room', async () => {
  const cache = new LocalPersistenceService();
  // Two values of 900,000 characters fit, the third makes 2.7 million and pushes out `a`. The
  // single value of 3 million below is kept all the same, at the cost of everything else.
  for (const key of ['a', 'b', 'c']) await cache.set(key, 'x'.repeat(900_000));
  expect(await stored()).toEqual(['cache_b', 'cache_c']);
  await cache.set('huge', 'x'.repeat(3_000_000));
  expect(await stored()).toEqual(['cache_huge']);
});

it('shows a list of the last five minutes', async () => {
  await HomeSnapshotCacheService.saveVideoListSnapshot('hot', [{ id: 1 }], 7);
  const at = (seconds: number) => {
    phone.setClock(noon + seconds * 1000);
    return HomeSnapshotCacheService.getVideoListSnapshot('hot');
  };
  expect(await at(30)).toEqual({ items: [{ id: 1 }], lastId: 7, isFresh: true });
  expect(await at(200)).toMatchObject({ isFresh: false });
  expect(await at(301)).toBeUndefined();
  // The read at 301 seconds removed the snapshot, so turning the clock back doesn't bring it back.
  expect(await at(30)).toBeUndefined();
});

it('remembers twenty keywords, each once', async () => {
  const keywords = Array.from({ length: 21 }, (_, at) => `词${at}`);
  // Of 21 keywords the first, 词0, falls out. The padded 词5 is trimmed and moves to the front
  // instead of being added twice, and the blank one is ignored. That leaves 20, and 19 after the
  // removal of 词20.
  await Promise.all([...keywords, ' 词5 ', '  '].map((one) => SearchHistoryManager.addHistory(one)));
  await SearchHistoryManager.removeHistory('词20');
  const kept = JSON.parse(String(await host.preferences.get('cache_search_history')));
  expect([kept.length, kept[0], kept.includes('词20')]).toEqual([19, '词5', false]);
  await SearchHistoryManager.clearHistory();
  expect(await stored()).toEqual([]);
});
