import { noAnswer } from '../../api_answer';
import type { JsonObject } from '../../parse';
import { AiDramaEpisode } from './detail';
import { AiDramaJson } from './json';

const { toInt, toStr, toMap } = AiDramaJson;

/** Why an answer is of no use, in words that can be shown. */
export class AiDramaApiException extends Error {
  constructor(
    readonly code: number,
    readonly error: string,
  ) {
    super(error);
  }
}

const fail = (error: string): never => {
  throw new AiDramaApiException(noAnswer, error);
};

/** What a successful answer holds. */
export function aiDramaResponseData(answer: JsonObject): JsonObject {
  const code = toInt(answer.code, noAnswer);
  if (code !== 1) throw new AiDramaApiException(code, toStr(answer.error) || '请求失败，请稍后重试');
  return toMap(answer.data) ?? fail('返回数据异常');
}

const episodeOf = (data: JsonObject) => AiDramaEpisode.tryParse(toMap(data.episode) ?? {});

/** Whether the viewer may watch an episode, and its film. */
export interface AiDramaPlayInfo {
  readonly episode: AiDramaEpisode;
  readonly locked: boolean;
  /** Empty when it is locked. */
  readonly hash: string;
}

export const AiDramaPlayInfo = {
  fromResponse(answer: JsonObject): AiDramaPlayInfo {
    const data = aiDramaResponseData(answer);
    const episode = episodeOf(data);
    const { locked } = data;
    if (!episode || typeof locked !== 'boolean') return fail('播放数据异常');
    const hash = locked ? '' : toStr(data.hash);
    return locked || hash !== '' ? { episode, locked, hash } : fail('没有播放地址');
  },
};

/** An offer for a locked episode. Money is fen. */
export interface AiDramaBuyInfo {
  /** 1 sells the episode, 2 the whole drama. */
  readonly mode: 1 | 2;
  readonly episode: AiDramaEpisode;
  readonly price: number;
  readonly youPrice: number;
  readonly balance: number;
  readonly balanceEnough: boolean;
  /** Episodes that a whole drama would add. */
  readonly unlockEpisodeCount: number;
  /** 0.8 takes a fifth off; 1 is no discount. */
  readonly youDiscount: number;
}

const discountOf = (value: unknown): number =>
  typeof value === 'number' ? value : Number(toStr(value ?? 1).trim() || Number.NaN);

export const AiDramaBuyInfo = {
  fromResponse(answer: JsonObject): AiDramaBuyInfo {
    const data = aiDramaResponseData(answer);
    const episode = episodeOf(data);
    const mode = toInt(data.mode);
    const { you_price, balance_enough } = data;
    const youDiscount = discountOf(data.you_discount);
    const isPriced = typeof you_price === 'number' && you_price >= 0 && youDiscount > 0 && youDiscount <= 1;
    if (!episode || (mode !== 1 && mode !== 2) || !isPriced || typeof balance_enough !== 'boolean')
      return fail('购买信息异常，请重试');
    return {
      mode,
      episode,
      price: toInt(data.price),
      youPrice: toInt(you_price),
      balance: toInt(data.balance),
      balanceEnough: balance_enough,
      unlockEpisodeCount: toInt(data.unlock_episode_count),
      youDiscount,
    };
  },

  /** "会员8.5折" */
  discountLabel: ({ youDiscount }: AiDramaBuyInfo): string =>
    youDiscount >= 1 ? '实付价' : `会员${Number((youDiscount * 10).toFixed(1))}折`,
};

export interface AiDramaComment {
  readonly id: number;
  readonly content: string;
  /** Seconds since the epoch. */
  readonly addTime: number;
  /** Others do not see it yet. */
  readonly isPending: boolean;
  readonly userId: number;
  readonly username: string;
}

export const AiDramaComment = {
  tryParse(json: JsonObject): AiDramaComment | undefined {
    const id = toInt(json.id);
    if (id < 1) return undefined;
    const author = toMap(json.commit_user);
    return {
      id,
      content: toStr(json.content),
      addTime: toInt(json.add_time),
      isPending: toInt(json.verify) === 0,
      userId: toInt(author?.id),
      username: author ? toStr(author.username, '用户') : '用户已注销',
    };
  },
};
