import type { JsonObject } from '../../parse';
import { AiDrama } from './drama';
import { AiDramaJson } from './json';

const { toInt, toStr, toBool, toMap, parseList } = AiDramaJson;

/** One episode of a drama. Prices are fen. */
export interface AiDramaEpisode {
  readonly id: number;
  readonly episodeNo: number;
  readonly hash: string;
  readonly duration: number;
  readonly price: number;
  /** The viewer's own price. */
  readonly youPrice: number;
  readonly previewTime: number;
  /** Whether the viewer may watch it. */
  readonly isBuy: boolean;
  /** The service has said who may watch it; older answers only say what was bought, the first episode free. */
  readonly hasAccessFlags: boolean;
  readonly isFree: boolean;
  readonly isUnlocked: boolean;
  readonly title: string;
  readonly image: string;
}

export const AiDramaEpisode = {
  tryParse(json: JsonObject): AiDramaEpisode | undefined {
    const id = toInt(json.id);
    const episodeNo = toInt(json.episode_no);
    if (id < 1 || episodeNo < 1) return undefined;
    const isUnlocked = toBool(json.is_unlocked);
    return {
      id,
      episodeNo,
      hash: toStr(json.hash),
      duration: toInt(json.duration),
      price: toInt(json.price),
      youPrice: toInt(json.you_price),
      previewTime: toInt(json.preview_time),
      isBuy: 'is_unlocked' in json ? isUnlocked : toBool(json.is_buy),
      hasAccessFlags: 'is_unlocked' in json || 'is_free' in json,
      isFree: toBool(json.is_free),
      isUnlocked,
      title: toStr(json.title),
      image: toStr(json.image),
    };
  },

  /** In their order, the first of each number. */
  parseList(value: unknown): AiDramaEpisode[] {
    const byNumber = new Map<number, AiDramaEpisode>();
    for (const episode of parseList(value, AiDramaEpisode.tryParse))
      if (!byNumber.has(episode.episodeNo)) byNumber.set(episode.episodeNo, episode);
    return [...byNumber.values()].sort((a, b) => a.episodeNo - b.episodeNo);
  },

  /** Whether the list of episodes names a price for it. */
  isPriced: ({ hasAccessFlags, isFree, isUnlocked, episodeNo, isBuy }: AiDramaEpisode): boolean =>
    hasAccessFlags ? !isFree && !isUnlocked : episodeNo !== 1 && !isBuy,
};

/** Where the viewer left the drama. */
interface AiDramaResume {
  readonly episodeNo: number;
  readonly episodeId: number;
  /** Seconds. */
  readonly progressSec: number;
}

const AiDramaResume = {
  tryParse(value: unknown): AiDramaResume | undefined {
    const json = toMap(value);
    const episodeNo = toInt(json?.episode_no);
    if (!json || episodeNo < 1) return undefined;
    const progressSec = Math.max(0, toInt(json.progress_sec ?? json.position));
    return { episodeNo, episodeId: toInt(json.episode_id), progressSec };
  },
};

export interface AiDramaDetail {
  readonly drama: AiDrama;
  readonly episodes: readonly AiDramaEpisode[];
  readonly resume: AiDramaResume | undefined;
  readonly wholePrice: number;
  readonly wholeYouPrice: number;
  readonly isWholeBought: boolean;
}

export const AiDramaDetail = {
  tryParse(value: unknown): AiDramaDetail | undefined {
    const json = toMap(value);
    const drama = AiDrama.tryParse(toMap(json?.drama) ?? {});
    if (!json || !drama) return undefined;
    return {
      drama: {
        ...drama,
        isLike: 'is_like' in json ? toBool(json.is_like) : drama.isLike,
        isFavorite: 'is_favorite' in json ? toBool(json.is_favorite) : drama.isFavorite,
      },
      episodes: AiDramaEpisode.parseList(json.episodes),
      resume: AiDramaResume.tryParse(json.history ?? json.resume),
      wholePrice: toInt(json.whole_price),
      wholeYouPrice: toInt(json.whole_you_price),
      isWholeBought: toBool(json.is_whole_bought),
    };
  },

  /** The episode at which the viewer goes on; undefined for a drama that they have not begun. */
  resumeEpisode({ episodes, resume }: AiDramaDetail): AiDramaEpisode | undefined {
    if (!resume) return undefined;
    const byId = episodes.find(({ id }) => id === resume.episodeId);
    return byId ?? episodes.find(({ episodeNo }) => episodeNo === resume.episodeNo);
  },

  /** The place of an episode, or of that end of the drama which is nearest. */
  indexOf({ episodes }: AiDramaDetail, number: number): number {
    const index = episodes.findIndex(({ episodeNo }) => episodeNo === number);
    if (index >= 0) return index;
    return (episodes.at(-1)?.episodeNo ?? 0) < number ? episodes.length - 1 : 0;
  },
};
