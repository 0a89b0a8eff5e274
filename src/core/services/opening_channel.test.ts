/*
 * Counts the requests that reach the service to tell whether OpeningChannel used the answer
 * fetched ahead or asked again. It needs the default tab from beforeAll, as fetchAhead does
 * nothing without one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { CatalogCache } from '../globals/catalog_cache';
import { OpeningChannel } from './opening_channel';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  CatalogCache.longVideoCategorys = [{ id: 1, tabName: '推荐', tags: [], refChannelId: 1, isSystemDefault: true }];
});
afterAll(() => client.close());

const asked = async () => (await client.door.requests('/channel/modules')).length;

test('the channel fetched ahead is used once, and one that failed is asked for anew', async () => {
  OpeningChannel.fetchAhead();
  expect(await OpeningChannel.modules(1, 1)).toMatchObject({ code: 1 });
  expect(await asked()).toBe(1);
  await OpeningChannel.modules(1, 1);
  expect(await asked()).toBe(2);

  await client.door.rule({ path: '/channel/modules', code: -2, times: 1 });
  OpeningChannel.fetchAhead();
  expect(await OpeningChannel.modules(1, 1)).toMatchObject({ code: 1 });
  // Two from before, the one ahead that was answered with -2, and the one repeated in its place.
  expect(await asked()).toBe(4);
});
