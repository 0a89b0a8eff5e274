/*
 * Fills CatalogCache with what the home and other pages read from it. loadCriticalData runs four
 * loads side by side and reduces them to one yes or no, on which the splash decides whether to go
 * on. loadHotTags stands apart and is queued for after the start.
 */
import { CatalogCache } from '@/core/globals/catalog_cache';
import { askTwice } from '@/core/network/ask_twice';
import { CommunityAPI } from '@/core/services/api/api_community';
import { OtherAPI } from '@/core/services/api/api_other';
import { ChannelTabs } from '@/core/services/channel_tabs';
import { OpeningChannel } from '@/core/services/opening_channel';
import { loadPaymentList, loadPricePlans } from '@/core/services/order_catalogues';
import { rowsOf } from '@/core/utils/rows_of';
import { CommunityCategory } from '@/domain/models/community';
import { Tag } from '@/domain/models/tag';

const rows = <T>(value: unknown, parse: (row: unknown) => T): readonly T[] => rowsOf(value, parse, '启动数据');

/** Without them the home begins with its two fixed tabs, and asks again by itself. */
async function loadLongVideoCategory(): Promise<boolean> {
  // An undefined list means that the channels did not come. The result of fetchLikely is not used
  // here, but it is waited for.
  const [channels] = await Promise.all([
    askTwice(ChannelTabs.fetch, (found) => found !== undefined),
    OpeningChannel.fetchLikely(),
  ]);
  // Without channels an empty list is composed, and the load still reports true, so the start is
  // not held up.
  CatalogCache.longVideoCategorys = ChannelTabs.compose(channels ?? []);
  OpeningChannel.fetchAhead();
  return true;
}

const fixedCategories = [
  { id: 0, name: '关注', show_index: 999 },
  { id: -3, name: '热门', show_index: 999 },
];

async function loadCommunityCategory(): Promise<boolean> {
  // Set before the request, so the two fixed categories are there while it runs and if it fails.
  CatalogCache.communityCategorys = fixedCategories;
  const { code, list } = await CommunityAPI.getCategorys();
  // Highest show_index first: 3, 9, 5 become 9, 5, 3. The fixed categories stay in front, outside
  // the sorting.
  const found = rows(list, CommunityCategory.fromJson).toSorted((a, b) => b.show_index - a.show_index);
  CatalogCache.communityCategorys = [...fixedCategories, ...found];
  return code === 1;
}

/** Without these catalogues the client does not start. */
export async function loadCriticalData(): Promise<boolean> {
  const isLoaded = (result: boolean) => result;
  const catalogues = [loadPricePlans, loadPaymentList, loadCommunityCategory];
  // The long video load is not wrapped, since it asks twice for its channels itself.
  const loads = [...catalogues.map((load) => askTwice(load, isLoaded)), loadLongVideoCategory()];
  // allSettled waits for the slowest and turns a rejection into a plain false instead of throwing.
  const results = await Promise.allSettled(loads);
  return results.every((result) => result.status === 'fulfilled' && result.value);
}

export async function loadHotTags(): Promise<void> {
  const { data } = await OtherAPI.getHotTags();
  CatalogCache.hotTags = rows(data?.tags, Tag.fromJson);
}
