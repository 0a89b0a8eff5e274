/*
 * Turns loosely shaped service records into read-only dramas, with their type, author, tags and
 * badges, and words some of their facts for display. Values pass through the `AiDramaJson`
 * readers, which answer odd input with a fallback instead of throwing, so a drama is refused only
 * for its id. List and page parsing build on the same `tryParse` contract: undefined means that
 * the entry is left out.
 */
import type { JsonObject } from '../../parse';
import { AiDramaJson } from './json';

/**
 * These can be taken off the object because they call each other as `AiDramaJson.…` and never
 * through `this`.
 */
const { toInt, toStr, toBool, toMap, listOf, parseList, toStrList, tagNames } = AiDramaJson;

interface AiDramaType {
  readonly id: number;
  readonly name: string;
}

const AiDramaType = {
  tryParse(json: JsonObject): AiDramaType | undefined {
    const id = toInt(json.id);
    const name = toStr(json.name).trim();
    // Both parts are required. An absent type reaches this as `{}`, reads as id 0 and ends as
    // undefined.
    return id < 1 || name === '' ? undefined : { id, name };
  },
};

export interface AiDramaAuthor {
  readonly userId: number;
  readonly userName: string;
  readonly userAvatar: string;
  readonly isFollow: boolean;
  readonly userExtInfo: JsonObject | undefined;
}

/**
 * One shared object for every incomplete author. It is not undefined, so a plain presence check
 * passes; `isAvailable` tells it from a real author.
 */
const nobody: AiDramaAuthor = { userId: 0, userName: '', userAvatar: '', isFollow: false, userExtInfo: undefined };

export const AiDramaAuthor = {
  /** Somebody without an id or a name is shown without either. */
  parse(value: unknown): AiDramaAuthor | undefined {
    const json = toMap(value);
    if (!json) return undefined;
    const userId = toInt(json.user_id);
    const userName = toStr(json.user_name).trim();
    if (userId < 1 || userName === '') return nobody;
    const userAvatar = toStr(json.user_avatar);
    return { userId, userName, userAvatar, isFollow: toBool(json.is_follow), userExtInfo: toMap(json.user_ext_info) };
  },

  isAvailable: (author: AiDramaAuthor | undefined): author is AiDramaAuthor =>
    author !== undefined && author.userId > 0 && author.userName.trim() !== '',
};

/** What posters say of a drama, by the service's keys. */
export const aiDramaBadges = { hot: '热播', new: '新片', original: '原创', explosive: '爆品' } as const;
export type AiDramaBadge = keyof typeof aiDramaBadges;

/**
 * The set drops repeats and keeps the order: `['new', 'hot', 'new', 'x']` gives `['new', 'hot']`.
 * `Object.hasOwn` also refuses inherited names such as "toString", which `in` would accept.
 */
const badgesOf = (value: unknown): AiDramaBadge[] =>
  [...new Set(toStrList(value))].filter((key): key is AiDramaBadge => Object.hasOwn(aiDramaBadges, key));

/** One serial drama. Times are seconds since the epoch. */
export interface AiDrama {
  readonly id: number;
  readonly hash: string;
  /** The record is of the kind that says how the drama is sold. */
  readonly hasPayMode: boolean;
  /** 1 by the episode, 2 as a whole. */
  readonly payMode: number;
  readonly title: string;
  readonly cover: string;
  readonly coverHorizontal: string;
  readonly intro: string;
  readonly type: AiDramaType | undefined;
  readonly publishTime: number;
  readonly lastEpisodeTime: number;
  readonly tags: readonly string[];
  /**
   * Ids by tag name. A tag sent as plain text has no id and no entry here, so a lookup by a name
   * from `tags` can give undefined.
   */
  readonly tagIds: ReadonlyMap<string, number>;
  readonly actors: readonly string[];
  readonly badges: readonly AiDramaBadge[];
  readonly playCount: number;
  readonly totalEpisodes: number;
  /** Released so far. */
  readonly episodeCount: number;
  readonly isFinished: boolean;
  readonly likeCount: number;
  readonly commentCount: number;
  readonly favoriteCount: number;
  readonly isLike: boolean;
  readonly isFavorite: boolean;
  readonly author: AiDramaAuthor | undefined;
}

/**
 * Each tag yields no pair or one; the extra brackets are needed because `flatMap` removes one
 * level. When a name comes twice, the later id wins.
 */
const tagIdsOf = (value: unknown): ReadonlyMap<string, number> =>
  new Map(
    listOf(value).flatMap((tag) => {
      const json = toMap(tag);
      const id = toInt(json?.id);
      const name = toStr(json?.name);
      return id < 1 || name.trim() === '' ? [] : [[name, id] as const];
    }),
  );

export const AiDrama = {
  /** Undefined for a drama without an id. */
  tryParse(json: JsonObject): AiDrama | undefined {
    const id = toInt(json.id);
    if (id < 1) return undefined;
    // `??` moves to the second key only for null or a missing value, so an empty text or a 0 under
    // the first key stands. A record with `cover` but no `pay_mode` gets `hasPayMode` true and
    // `payMode` 1. If `finish_status` is present it decides alone, and `is_finished` is not read.
    return {
      id,
      hash: toStr(json.hash),
      hasPayMode: 'pay_mode' in json || 'cover' in json,
      payMode: toInt(json.pay_mode, 1),
      title: toStr(json.title),
      cover: toStr(json.cover ?? json.cover_v),
      coverHorizontal: toStr(json.cover_h ?? json.cover),
      intro: toStr(json.intro),
      type: AiDramaType.tryParse(toMap(json.type) ?? {}),
      publishTime: toInt(json.publish_time),
      lastEpisodeTime: toInt(json.last_episode_time),
      tags: tagNames(json.tags),
      tagIds: tagIdsOf(json.tags),
      actors: toStrList(json.actors),
      badges: badgesOf(json.badges),
      playCount: toInt(json.play_count ?? json.heat),
      totalEpisodes: toInt(json.total_episodes ?? json.episode_total),
      episodeCount: toInt(json.episode_count ?? json.episode_updated),
      isFinished: 'finish_status' in json ? toInt(json.finish_status) === 1 : toBool(json.is_finished),
      likeCount: toInt(json.like_count),
      commentCount: toInt(json.comment_count),
      favoriteCount: toInt(json.favorite_count),
      isLike: toBool(json.is_like),
      isFavorite: toBool(json.is_favorite),
      author: AiDramaAuthor.parse(json.author),
    };
  },

  parseList: (value: unknown): AiDrama[] => parseList(value, AiDrama.tryParse),

  // `payMode` is 1 even when nothing was sent, so it means something only together with
  // `hasPayMode`.
  isPaid: ({ hasPayMode, payMode }: AiDrama): boolean => hasPayMode && (payMode === 1 || payMode === 2),

  /** "全80集", or how many there are so far. */
  episodeCountLabel({ isFinished, totalEpisodes, hasPayMode, episodeCount }: AiDrama): string {
    // With 80 episodes in total and 12 released, a finished drama reads 全80集, an unfinished one
    // 已上线12集 or 更新至12集.
    if (isFinished) return `全${totalEpisodes}集`;
    return `${hasPayMode ? '已上线' : '更新至'}${episodeCount}集`;
  },
};

export interface AiDramaPage<T> {
  readonly list: readonly T[];
  readonly total: number;
  readonly hasMore: boolean;
}

export const AiDramaPage = {
  // A value that is no object gives an empty page with total 0 and nothing more to load. `total`
  // is the service's figure and is not lowered for entries that `parse` refuses.
  parse<T>(value: unknown, parse: (entry: JsonObject) => T | undefined): AiDramaPage<T> {
    const json = toMap(value);
    return { list: parseList(json?.list, parse), total: toInt(json?.total), hasMore: toBool(json?.has_more) };
  },
};
