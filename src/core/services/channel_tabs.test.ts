/*
 * Feeds made-up channel lists through the service's door and checks the tabs that `fetch`,
 * `compose` and `merge` make of them.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { ChannelTabs } from './channel_tabs';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

const channel = (id: number, name: string, more: object = {}) => ({
  id,
  name,
  tags: [],
  is_system_default: false,
  ...more,
});

/**
 * Clears the earlier rules so that only this list answers.
 */
async function fetched(...list: unknown[]) {
  await client.door.clearRules();
  await client.door.rule({ path: '/channel/list', code: 1, data: { list } });
  return ChannelTabs.fetch();
}

const first = channel(7, '推荐', { is_system_default: true });
const names = (tabs: readonly { tabName: string }[] | undefined) => tabs?.map(({ tabName }) => tabName);

test('the first choice of the service stands before the rankings', async () => {
  // The second channel 3 is dropped as a duplicate, and channel 0 because ids start at 1.
  const tabs = await fetched(channel(3, '旅行'), first, channel(3, '再来一次'), channel(0, '没有'), channel(4, '美食'));
  expect(names(tabs)).toEqual(['旅行', '推荐', '美食']);
  // The tab id is -1000 times the channel id, here -1000 * 7.
  expect(tabs![1]).toMatchObject({ id: -7000, refChannelId: 7, isSystemDefault: true });
  expect(names(ChannelTabs.compose(tabs!))).toEqual(['关注', '推荐', '热榜', '旅行', '美食']);
  expect(names(ChannelTabs.compose([]))).toEqual(['关注', '热榜']);
});

test('a refresh keeps what has not changed', async () => {
  const old = ChannelTabs.compose((await fetched(first, channel(3, '旅行', { tags: ['海', '山'] })))!);
  expect(ChannelTabs.merge(old, (await fetched(first, channel(3, '旅行', { tags: ['海', '山'] })))!)).toBeUndefined();
  const turned = ChannelTabs.merge(old, (await fetched(first, channel(3, '旅行', { tags: ['山', '海'] })))!)!;
  // Compares by identity: the order of the tags counts, so only the fourth tab is a new object.
  expect(turned.map((tab, at) => tab === old[at])).toEqual([true, true, true, false]);
  const shorter = ChannelTabs.merge(old, (await fetched(first))!)!;
  // The three remaining tabs are the old objects; only the different length shows that something
  // changed.
  expect(shorter).toEqual(old.slice(0, 3));
});

test('an answer that cannot be used gives no tabs', async () => {
  // One unreadable row discards the whole list, the good channel included.
  expect(await fetched(channel(3, '旅行'), { id: 'x' })).toBeUndefined();
  await client.door.rule({ path: '/channel/list', code: -2, error: '服务器繁忙' });
  expect(await ChannelTabs.fetch()).toBeUndefined();
});
