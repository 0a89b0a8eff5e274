/*
 * Checks what the analytics and A/B test services leave on disk and find again later. The tests
 * share one client running in this process, and a new instance of a service plays the part of a
 * later start. Analytics events are refused or taken by the function handed to the constructor,
 * which decides whether they end up in the pending file.
 */
import { existsSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ABTestService } from '@/core/reserved/ab_test_service';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { type AnalyticsEvent, AnalyticsService } from './analytics_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

const fill = (analytics: AnalyticsService, name: string) => {
  // Values that must not reach the file; the first test searches it for the token and the phone
  // number.
  const secrets = { token: 'k1', to: '13800138000', url: 'http://cdn.test/a.jpg?auth=k1' };
  for (let count = 0; count < 50; count++) analytics.trackEvent('share', name, { ...secrets, count });
};

test('events that nobody took come back with the next start, without credentials', async () => {
  const place = join(client.data, 'documents/pending_analytics_events.json');
  fill(new AnalyticsService(async () => false), 'kept');
  await vi.waitFor(() => expect(existsSync(place)).toBe(true));
  expect(await readFile(place, 'utf8')).not.toMatch(/k1|13800138000/);

  const taken: AnalyticsEvent[] = [];
  // push answers the new length, so this sender takes what it gets and answers true.
  const next = new AnalyticsService(async (events) => taken.push(...events) > 0);
  await next.initialize();
  expect(existsSync(place)).toBe(false);
  fill(next, 'new');
  // Of 50 kept and 50 new events 51 have been handed over by now, beginning with the oldest kept
  // one.
  expect(taken).toHaveLength(51);
  expect(taken[0]).toMatchObject({ type: 'share', name: 'kept', params: { count: 0 } });

  const refused = new AnalyticsService(async () => false);
  for (let times = 0; times < 12; times++) fill(refused, `batch ${times}`);
  const kept = async () => JSON.parse(await readFile(place, 'utf8').catch(() => '[]')) as AnalyticsEvent[];
  await vi.waitFor(async () => expect((await kept()).at(-1)?.name).toBe('batch 11'));
  // 12 × 50 = 600 events were refused, but the file holds 500 and ends with the last batch, so
  // older ones made room.
  expect(await kept()).toHaveLength(500);

  await writeFile(place, '{"no": "list"}');
  await new AnalyticsService().initialize();
  // Initializing took the valid file away above; one that holds no list stays.
  expect(existsSync(place)).toBe(true);
});

test('an installation keeps its test id, and the groups that it was given', async () => {
  await host.preferences.set('ab_group_ios_smart_cache', 'experiment');
  await host.preferences.set('ab_group_other', 'anything');
  const [first, second] = [new ABTestService(), new ABTestService()];
  await first.initialize();
  // Comes between the two starts, so that the second has to find the id in what was stored.
  await client.restartHost();
  await second.initialize();
  expect(second.userId).toMatch(/^\d+_\d{1,6}$/);
  expect(second.userId).toBe(first.userId);
  // A stored group with an unknown name, here 'anything', counts as control.
  expect([...second.groups]).toEqual([
    ['ios_smart_cache', 'experiment'],
    ['other', 'control'],
  ]);
  expect(second.experiments.size).toBe(5);
});

test.each([
  [new Date(2026, 1, 1, 23, 59), false],
  [new Date(2026, 1, 2), true],
  [new Date(2026, 2, 2), true],
  [new Date(2026, 2, 2, 0, 0, 1), false],
])('the dated experiment at %s: %s', async (now, active) => {
  const service = new ABTestService();
  await service.initialize();
  // Set only after initialize, because a timer awaited in there would not fire by itself under a
  // faked clock.
  vi.useFakeTimers({ now });
  // Months count from 0: it runs from 2 February 0:00 up to and including 2 March 0:00, and is
  // over a second later.
  expect(service.experiments.get('ios_video_optimization')!.isActive).toBe(active);
  expect(service.experiments.get('ios_smart_cache')!.isActive).toBe(true);
  vi.useRealTimers();
});
