import { navigator } from '@/core/router/navigator';
import { type AiDramaChannel, AiDramaModule } from '@/domain/models/ai_drama/channel';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { isObject, type JsonObject } from '@/domain/parse';

const { toInt, toStr } = AiDramaJson;

const listTypes = ['module', 'new', 'topic'] as const;
type AiDramaListType = (typeof listTypes)[number];

/** Which list the list page shows. */
export interface AiDramaListArgs {
  readonly type: AiDramaListType;
  /** Of the module or the topic. */
  readonly id: number;
  readonly title: string;
  /** 0 when it is not known. */
  readonly total: number;
  readonly channelId: number;
  readonly systemModule: boolean;
}

export const AiDramaListArgs = {
  /** Undefined when they name no list. */
  fromRouteArguments(given: unknown): AiDramaListArgs | undefined {
    if (!isObject(given)) return undefined;
    const type = listTypes.find((each) => each === given.type);
    if (!type) return undefined;
    return {
      type,
      id: toInt(given.id),
      title: toStr(given.title),
      total: toInt(given.total),
      channelId: toInt(given.channelId),
      systemModule: given.systemModule === true,
    };
  },
};

const named = (name: string, id: number | undefined): JsonObject => (id && id > 0 ? { [name]: id } : {});

/** The ways between the pages of the AI dramas. Each resolves when the page it opened has closed. */
export const AiDramaNav = {
  toPlayer: ({ id: dramaId, cover }: AiDrama, episodeNo?: number) =>
    navigator.push('/ai_drama/player', { dramaId, cover, ...named('episodeNo', episodeNo) }),
  toDetail: (dramaId: number) => navigator.push('/ai_drama/detail', { dramaId }),

  /** A tag of a drama; without an id the page looks for it by name. */
  async toTag(name: string, tagId?: number): Promise<void> {
    const tagName = name.trim();
    if (tagName !== '') await navigator.push('/ai_drama/tag', { tagName, ...named('tagId', tagId) });
  },
  toTagOf: ({ tagIds }: AiDrama, name: string): Promise<void> => AiDramaNav.toTag(name, tagIds.get(name)),

  toList: (args: AiDramaListArgs) => navigator.push('/ai_drama/list', args),
  toNewDramas: () =>
    AiDramaNav.toList({ type: 'new', id: 0, title: '新剧', total: 0, channelId: 0, systemModule: false }),
  toModuleMore: (module: AiDramaModule, { id: channelId }: AiDramaChannel) =>
    AiDramaNav.toList({
      type: module.type,
      id: module.type === 'topic' ? module.topicId : module.id,
      title: module.name,
      total: module.total,
      channelId,
      systemModule: AiDramaModule.isSystem(module),
    }),

  toRank: () => navigator.push('/ai_drama/rank'),
  toSearch: () => navigator.push('/ai_drama/search'),
  toHistory: () => navigator.push('/my/playrecord', { media: 'aiDrama' }),
  toMyLike: () => navigator.push('/my/like', { media: 'aiDrama' }),
};
