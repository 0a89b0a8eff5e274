import { Channel } from '@/domain/models/channel';
import type { LongVideoCategory } from '@/domain/models/video';
import { isObject } from '@/domain/parse';
import { appLog } from '../utils/log_service';
import { OtherAPI } from './api/api_other';

export const followTab = 0;
export const hotTab = -3;

const fixed = (id: number, tabName: string): LongVideoCategory => ({
  id,
  tabName,
  tags: [],
  refChannelId: 0,
  isSystemDefault: false,
});

const sameTab = (a: LongVideoCategory, b: LongVideoCategory): boolean =>
  a.tabName === b.tabName &&
  a.isSystemDefault === b.isSystemDefault &&
  a.tags.length === b.tags.length &&
  a.tags.every((tag, at) => tag === b.tags[at]);

/** The tabs of the long-video home: two fixed ones and the service's channels. */
export const ChannelTabs = {
  /** The channels as tabs; undefined when they cannot be had. */
  async fetch(): Promise<LongVideoCategory[] | undefined> {
    const { code, data, error } = await OtherAPI.getChannelList();
    const list: unknown = data?.list;
    if (code !== 1 || !Array.isArray(list)) {
      appLog(`[频道Tab] 频道列表加载失败：${error}`);
      return undefined;
    }
    try {
      const tabs = new Map<number, LongVideoCategory>();
      for (const row of list.filter(isObject)) {
        const { id, name, tags, is_system_default } = Channel.fromJson(row);
        if (id < 1 || tabs.has(id)) continue;
        tabs.set(id, { id: -1000 * id, tabName: name, tags, refChannelId: id, isSystemDefault: is_system_default });
      }
      return [...tabs.values()];
    } catch (failure) {
      appLog(`[频道Tab] 频道列表解析失败：${failure}`);
      return undefined;
    }
  },

  /** The follow tab, the service's first choice, the rankings, and the other channels in their order. */
  compose(channels: readonly LongVideoCategory[]): LongVideoCategory[] {
    const first = channels.find((tab) => tab.isSystemDefault);
    return [
      fixed(followTab, '关注'),
      ...(first ? [first] : []),
      fixed(hotTab, '热榜'),
      ...channels.filter((tab) => tab !== first),
    ];
  },

  /** The tabs after a refresh, the unchanged ones as they were; undefined when nothing has changed. */
  merge(
    current: readonly LongVideoCategory[],
    channels: readonly LongVideoCategory[],
  ): LongVideoCategory[] | undefined {
    const known = new Map(current.map((tab) => [tab.id, tab]));
    const merged = this.compose(channels).map((fresh) => {
      const old = known.get(fresh.id);
      return old && sameTab(old, fresh) ? old : fresh;
    });
    const isSame = merged.length === current.length && merged.every((tab, at) => tab === current[at]);
    return isSame ? undefined : merged;
  },
};
