/*
 * Reads the viewer's favourites, watch history and purchases, each a record wrapped around a
 * drama. All three parse the nested drama first and give up with undefined when it has no valid
 * id, so code that holds a record can rely on its drama. Times end up in seconds whichever key
 * they came under.
 */
import type { JsonObject } from '../../parse';
import { AiDrama } from './drama';
import { AiDramaJson } from './json';

const { toInt, toBool, toMap } = AiDramaJson;

/**
 * A missing drama becomes `{}`, whose id reads as 0, so `AiDrama.tryParse` refuses it and the
 * whole record is dropped.
 */
const dramaOf = (json: JsonObject): AiDrama | undefined => AiDrama.tryParse(toMap(json.drama) ?? {});

/** Newer answers give milliseconds under one key, older ones seconds under another. */
const secondsOf = (json: JsonObject, newer: string, older: string): number =>
  newer in json ? Math.trunc(toInt(json[newer]) / 1000) : toInt(json[older]);

/** What the viewer's lists have in common. */
export interface AiDramaRecord {
  readonly drama: AiDrama;
}

export interface AiDramaHistory extends AiDramaRecord {
  readonly episodeNumber: number;
  /** Seconds since the epoch; below 1 there is no time. */
  readonly updatedSeconds: number;
}

export interface AiDramaBuyRecord extends AiDramaRecord {
  readonly boughtEpisodes: number;
  readonly wholeBought: boolean;
  readonly lastBuySeconds: number;
}

export const AiDramaFavoriteRecord = {
  tryParse(json: JsonObject): AiDramaRecord | undefined {
    const drama = dramaOf(json);
    return drama && { drama };
  },
};

export const AiDramaHistory = {
  tryParse(json: JsonObject): AiDramaHistory | undefined {
    const drama = dramaOf(json);
    if (!drama) return undefined;
    // Episodes count from 1, so a missing, zero or negative number becomes 1. An `update_time` of
    // 1700000000999 is stored as 1700000000, while `updated_at` is taken undivided.
    return {
      drama,
      episodeNumber: Math.max(1, toInt(json.episode_no)),
      updatedSeconds: secondsOf(json, 'update_time', 'updated_at'),
    };
  },

  progressLabel({ drama, episodeNumber }: AiDramaHistory): string {
    const { isFinished, episodeCount, totalEpisodes } = drama;
    // An unfinished drama shows the episodes released so far; the planned total steps in when that
    // count is below 1.
    return `看到第${episodeNumber}集 / 共${isFinished || episodeCount < 1 ? totalEpisodes : episodeCount}集`;
  },
};

export const AiDramaBuyRecord = {
  tryParse(json: JsonObject): AiDramaBuyRecord | undefined {
    const drama = dramaOf(json);
    if (!drama) return undefined;
    return {
      drama,
      boughtEpisodes: toInt(json.bought_episode_count ?? json.bought_count),
      wholeBought: toBool(json.is_whole_bought),
      lastBuySeconds: secondsOf(json, 'last_pay_time', 'last_buy_at'),
    };
  },

  // A whole purchase takes precedence, whatever the episode count says.
  boughtLabel: ({ wholeBought, boughtEpisodes }: AiDramaBuyRecord): string =>
    wholeBought ? '已购整部' : `已购${boughtEpisodes}集`,
};
