/*
 * Turns calls about AI dramas into requests and settles some of them without sending anything.
 * Arguments are checked or brought into range first. What passes goes through the local `read`,
 * which gives a bare "not enabled" code its text, or through `write`. Search and system modules
 * have a last page set here: beyond it the answer is an empty page, and on it `has_more` becomes
 * false, so that paging stops there. Nothing is remembered between calls.
 */
import type { ApiAnswer } from '@/domain/api_answer';
import { isObject } from '@/domain/parse';
import type { MissionName } from '@/platform/contract/missions';
import { read as ask, write, writeRemoval } from './api_request';

/** The service has no such list or action yet. */
const notEnabledCode = -10001;
/**
 * Shared by `read` and `notEnabled`, so the viewer gets the same words whether the service or the
 * client declined.
 */
export const notEnabledText = '该功能暂未开放';
const refusedCode = -4;
const unavailableCode = -999;

/**
 * Counted in code points after trimming; `search` refuses anything longer.
 */
export const longestKeyword = 30;
/** Searches and the lists that the service keeps by itself end here, whatever it says. */
const lastSearchPage = 500;
const lastSystemPage = 10;

/** The service may say so by the number alone. */
const read = async (...question: Parameters<typeof ask>): Promise<ApiAnswer> => {
  const answer = await ask(...question);
  // A text that came with the answer wins; only a missing or empty one is filled in. The answer is
  // copied, so its other fields stay as they came.
  return answer.code === notEnabledCode && !answer.error ? { ...answer, error: notEnabledText } : answer;
};
const notEnabled = async (): Promise<ApiAnswer> => ({ code: notEnabledCode, error: notEnabledText });
/**
 * A local refusal has the shape of any other answer, so callers need no second way of handling
 * errors.
 */
const invalid = (error: string): ApiAnswer => ({ code: refusedCode, error });
/**
 * Carries code 1, so running past the end is no error: page 11 of a system module gives an empty
 * list, page 11 and nothing more to load.
 */
const empty = (page: number): ApiAnswer => ({ code: 1, data: { list: [], page, has_more: false } });

/**
 * Pages start at 1, so 0 and -3 both become 1.
 */
const pageFrom = (page: number): number => Math.max(1, page);
/**
 * Undefined, 0 and negative ids all mean "none" here. The result is then undefined, and
 * `api_request` leaves the parameter out.
 */
const above0 = (id: number | undefined): number | undefined => (id && id > 0 ? id : undefined);

/**
 * Failures and answers without object data pass through untouched. Both levels are copied, so the
 * answer received is not altered.
 */
const asLast = (answer: ApiAnswer): ApiAnswer =>
  answer.code === 1 && isObject(answer.data) ? { ...answer, data: { ...answer.data, has_more: false } } : answer;

/**
 * What the client asks of the service about AI dramas. Every operation gives an answer; what cannot succeed is
 * refused here and never sent.
 */
export const AiDramaApiRepository = {
  getChannelList: () => read('/ai_drama/channel/list'),
  getChannelModules: (channel_id: number, page: number) =>
    read('/ai_drama/channel/modules', { channel_id, page: pageFrom(page) }),
  getHomeAds: () => read('/ad/list'),
  getHomeBanners: () => read('/ai_drama/banner/list'),
  getTags: () => read('/ai_drama/tag/list'),
  getRank: (type: string) => read('/ai_drama/rank', { type }),
  getNewDramas: (page: number) => read('/ai_drama/new', { page: pageFrom(page) }),
  // A `tagId` of 0 asks for the list without a tag; it is not an error as it is in `search`.
  getDramaList: (page: number, sort?: string, tagId?: number) =>
    read('/ai_drama/drama/list', { tag_id: above0(tagId), sort, page: pageFrom(page) }),

  async getModuleDramas(module_id: number, page: number, channel_id: number, isSystem: boolean): Promise<ApiAnswer> {
    if (channel_id < 1 || module_id < 1) return invalid('频道或模块参数无效，请返回频道重试');
    // Settled before the request, so pages from 11 on cost no call. Other modules have no such
    // limit.
    if (isSystem && page > lastSystemPage) return empty(page);
    const answer = await read('/ai_drama/module/dramas', { module_id, channel_id, page: pageFrom(page) });
    // Page 10 is still fetched. If the service said `has_more` there, a list would go on to page
    // 11 only to find it empty.
    return isSystem && page === lastSystemPage ? asLast(answer) : answer;
  },

  /** By words, by tag or both. */
  async search(text: string, page: number, tag_id?: number): Promise<ApiAnswer> {
    // Trimmed first, so that a keyword of nothing but spaces counts as none and is not measured
    // with its margins.
    const keyword = text.trim();
    if (keyword === '' && tag_id === undefined) return invalid('请输入关键词或选择标签');
    // Spreading counts code points, where `length` counts UTF-16 units: thirty emoji of two units
    // each are 30 here and pass, though their `length` is 60.
    if ([...keyword].length > longestKeyword) return invalid(`关键词最多${longestKeyword}个字符`);
    if (tag_id !== undefined && tag_id < 1) return invalid('标签参数无效');
    if (page < 1) return invalid('页码参数无效');
    if (page > lastSearchPage) return empty(page);
    // A search by tag alone sends no `keyword` at all. `page` goes as it is, since it is known to
    // lie between 1 and 500 by now.
    const answer = await read('/ai_drama/search', { keyword: keyword || undefined, tag_id, page });
    // Unlike in `read`, this text replaces even one that the service gave.
    if (answer.code === unavailableCode) return { ...answer, error: '搜索暂不可用，请稍后重试' };
    return page === lastSearchPage ? asLast(answer) : answer;
  },

  getDetail: (drama_id: number) => read('/ai_drama/detail', { drama_id }),
  /** Asks for an episode's film, and counts it as watched. */
  playEpisode: (drama_id: number, episode_id: number) => write('/ai_drama/play', { drama_id, episode_id }),
  getBuyInfo: (drama_id: number, episode_id: number) => read('/ai_drama/buy/info', { drama_id, episode_id }),
  /** Without an episode the whole drama is bought; `you_price` is the price in fen that the viewer agreed to. */
  buyEpisode: (drama_id: number, episodeId: number | undefined, you_price: number, mission?: MissionName) =>
    write('/ai_drama/buy', { drama_id, episode_id: above0(episodeId), you_price }, { mission }),

  // `on` is the state that is wanted, not the present one: it picks the path, and the parameters
  // are the same both ways.
  setLike: (drama_id: number, on: boolean) => write(on ? '/ai_drama/like' : '/ai_drama/unlike', { drama_id }),
  setFavorite: (drama_id: number, on: boolean) =>
    write(on ? '/ai_drama/favorite' : '/ai_drama/unfavorite', { drama_id }),
  getComments: (drama_id: number, lastId?: number) =>
    read('/ai_drama/comment/list', { drama_id, last_id: above0(lastId) }),
  addComment: (drama_id: number, text: string, mission?: MissionName) =>
    write('/ai_drama/comment/add', { drama_id, content: text.trim() }, { mission }),

  getMyLike: (page: number) => read('/ai_drama/my/like_list', { page: pageFrom(page) }),
  getMyFavorite: (page: number) => read('/ai_drama/my/favorite_list', { page: pageFrom(page) }),
  getMyHistory: (page: number) => read('/ai_drama/my/history', { page: pageFrom(page) }),
  getMyBuy: (page: number) => read('/ai_drama/my/paid_list', { page: pageFrom(page) }),
  getUserDramas: (user_id: number, page: number) => read('/ai_drama/user/list', { user_id, page: pageFrom(page) }),
  // `all` wins over the ids: with `all` true and ids 4 and 7, the list goes out empty. Both fields
  // are sent in any case, and the request may go out twice, as `writeRemoval` repeats it when the
  // answer is lost.
  removeMyHistory: ({ all = false, dramaIds = [] }: { all?: boolean; dramaIds?: readonly number[] }) =>
    writeRemoval('/ai_drama/my/history_remove', { drama_ids: all ? [] : dramaIds, all }),

  getTopicDramas: notEnabled,
};
