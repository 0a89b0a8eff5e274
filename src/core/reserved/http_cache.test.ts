/*
 * Checks when the cache interceptor answers from what it kept and when it lets a request through.
 * Each test gets a new manager and a fake clock, so replies age by advancing the time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { NetRequest } from '@/core/network/http_types';
import { cacheSourceHeader, HttpCacheManager } from './http_cache_manager';

let interceptor: HttpCacheManager['interceptor'];
let asked = 0;
let isDown = false;
beforeEach(() => {
  vi.useFakeTimers();
  interceptor = new HttpCacheManager().interceptor;
  asked = 0;
  isDown = false;
});
afterEach(() => vi.useRealTimers());

/**
 * The text is the number of requests that reached the server so far, with "kept" added when the
 * cache answered: "3 kept" is the third reply, given again.
 */
const ask = async (request: Partial<NetRequest> = {}) => {
  const { text, headers } = await interceptor({ url: 'http://server/list', body: '{}', ...request }, async () => {
    if (isDown) throw new Error('down');
    return { status: 200, headers: {}, text: String(++asked), length: 1 };
  });
  return headers[cacheSourceHeader] ? `${text} kept` : text;
};
const minute = 60_000;

it('takes no part in a request that does not ask for it', async () => {
  expect([await ask(), await ask()]).toEqual(['1', '2']);
});

it('answers for a week, or as long as the request says', async () => {
  expect([await ask({ cache: {} }), await ask({ cache: {} })]).toEqual(['1', '1 kept']);
  expect(await ask({ cache: {}, body: '{"page":2}' })).toBe('2');
  expect(await ask({ cache: { forceRefresh: true } })).toBe('3');
  expect(await ask({ cache: {} })).toBe('3 kept');
  vi.advanceTimersByTime(7 * 24 * 60 * minute + 1);
  expect(await ask({ cache: { maxAge: minute } })).toBe('4');
  vi.advanceTimersByTime(minute + 1);
  expect(await ask({ cache: {} })).toBe('5');
});

it('answers a request that fails only within its time for that', async () => {
  await ask({ cache: { maxAge: minute, maxStale: 5 * minute } });
  isDown = true;
  // At two minutes the reply is past its age of one but within the five for failures; four more
  // make it six, and the error comes through.
  vi.advanceTimersByTime(2 * minute);
  expect(await ask({ cache: {} })).toBe('1 kept');
  vi.advanceTimersByTime(4 * minute);
  await expect(ask({ cache: {} })).rejects.toThrow('down');
});

it('keeps the hundred replies that were used last', async () => {
  const page = (number: number) => ask({ cache: {}, body: String(number) });
  for (let number = 0; number < 100; number++) await page(number);
  // Pages 0 to 99 fill the cache. Reading page 0 again leaves page 1 as the one used longest ago,
  // so page 100, reply 101, pushes it out and page 1 is asked for anew as 102.
  await page(0);
  await page(100);
  expect([await page(0), await page(1)]).toEqual(['1 kept', '102']);
});
