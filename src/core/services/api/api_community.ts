/*
 * Builds the requests for community posts, their comments and the people who write them. Long
 * lists are paged by a cursor: 0 asks for the first page, and the `last_id` of an answer is handed
 * in for the next. How that 0 is sent differs by path: left out, replaced by the time or sent as
 * it is. Some calls name a post by its hash and others by its number, so the two cannot be
 * swapped.
 */
import type { Comment, Thread } from '@/domain/models/community';
import type { MissionName } from '@/platform/contract/missions';
import { filled, later, laterOrTime, msText, type Page, postPicture, read, write } from './api_request';

type Feed = Page<Thread> & { top_list: Thread[] };
/** What a person publishes. */
export type NewThread = Pick<Thread, 'category' | 'title' | 'content' | 'media' | 'tag_ids'>;
type Comments = { comments: Comment[]; last_id: number };

export const CommunityAPI = {
  /** The boards stand in `list` beside the code. */
  getCategorys: () => read('/community/category'),
  getTags: () => read<{ list: { id: number; tag_name: string }[] }>('/community/tags'),
  // The first page carries the time as `t`, later ones carry `last_id`, never both. Without a
  // `charge_type` that parameter is dropped.
  getList: (category: number, lastId: number, charge_type?: number) =>
    read<Feed>('/community/list', { category, ...laterOrTime(lastId), charge_type }),
  getHotList: () => read<{ list: Thread[] }>('/community/list_hot'),
  getFollowList: (lastId: number) => read<Feed>('/community/list_follow', laterOrTime(lastId)),
  // Parameters go out in the order written, so spreading `laterOrTime` here would move `t` before
  // `user_id`. A cursor of 0 sends category, user_id, t; a cursor of 57 sends category, last_id,
  // user_id.
  getUserList: (user_id: number, lastId: number) =>
    read<Page<Thread>>('/community/list_user', {
      category: 0,
      last_id: later(lastId),
      user_id,
      t: lastId === 0 ? msText() : undefined,
    }),
  getMyList: (lastId: number) => read<Page<Thread>>('/community/my_list', { last_id: later(lastId), category: 0 }),
  // The cursor is sent even when it is 0, here and in `search`.
  getActivity: (last_id: number) => read<Page<unknown>>('/community/activity', { last_id }),
  discover: (excluded: number[]) => read<Page<Thread>>('/community/discover', { exclude_ids: filled(excluded) }),
  getRank: (type: string) => read<{ list: Thread[] }>('/community/rank', { type }),
  search: (keyword: string, last_id: number, sort: string) =>
    read<Page<Thread>>('/community/search', { keyword, sort, last_id }),
  getInfo: (hash: string) => read<{ post: Thread }>('/community/get', { hash }),
  // The same path as `getInfo`; the parameter's name tells which key is meant.
  getInfoById: (post_id: number) => read<{ post: Thread }>('/community/get', { post_id }),
  buy: (hash: string, mission?: MissionName) => write('/community/buy', { hash }, { mission }),
  like: (hash: string) => write('/community/like', { hash }),
  unlike: (hash: string) => write('/community/unlike', { hash }),
  getCommentList: (post_hash: string, lastId: number) =>
    read<Comments>('/community/comment_get', { post_hash, last_id: later(lastId) }),
  addComment: (post_hash: string, content: string, mission?: MissionName) =>
    write('/community/comment_add', { post_hash, content }, { mission }),
  /** Out of the wallet, for the author. */
  reward: (post_id: number, amount: number, mission?: MissionName) =>
    write('/community/reward', { post_id, amount }, { mission }),
  add: ({ category, content, media, title, tag_ids }: NewThread, mission?: MissionName) => {
    // Fields are picked by name, so extra ones on the object are not sent. A title of two spaces
    // is trimmed to nothing and then left out, as is an empty list of tags.
    const thread = { category, content, media, title: filled(title.trim()), tag_ids: filled(tag_ids) };
    return write('/community/add', thread, { mission });
  },
  uploadImage: (path: string) => postPicture('/community/upload', path),
};
