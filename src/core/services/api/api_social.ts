/*
 * Sends what a person does to videos and people: follows, likes, favorites, watching history and
 * comments. Adding and removing have separate paths, so the caller must know which way it is
 * going. The paged lists carry the time on the first page and the cursor after that.
 */
import type { Comment } from '@/domain/models/community';
import type { User } from '@/domain/models/user';
import type { VideoModel } from '@/domain/models/video';
import type { MissionName } from '@/platform/contract/missions';
import { laterOrTime, read, usText, write, writeRemoval } from './api_request';

type Comments = { comments: Comment[]; last_id: number };

/** Removals take one of: a list of hashes, all, a single hash. */
const removal = (hash: string, all: boolean, hashes: string[]) =>
  hashes.length > 0 ? { list: hashes } : all ? { all } : { hash };

/** What a person does to videos and to other people. */
export const SocialAPI = {
  getFollowTopUsers: () => read<{ user: User[] }>('/follow/top', { t: usText() }),
  addFollow: (user_id: number) => write('/follow/add', { user_id }),
  removeFollow: (user_id: number) => write('/follow/remove', { user_id }),
  addLike: (hash: string) => write('/like/add', { hash }),
  // Likes and follows are removed by a plain `write`, so a lost answer is not followed by a second
  // request as it is for favorites and history.
  removeLike: (hash: string) => write('/like/remove', { hash }),
  addFavorite: (hash: string) => write('/favorites/add', { hash }),
  // The hashes win over `all`, and `all` over `hash`: with "a", true and ["b", "c"], only the list
  // of b and c is sent.
  removeFavorite: (hash: string, all = false, hashes: string[] = []) =>
    writeRemoval('/favorites/remove', removal(hash, all, hashes)),
  getFavoriteList: (lastId: number) =>
    read<{ favorites: VideoModel[]; last_id: number }>('/favorites/list', laterOrTime(lastId)),
  /** `position` is the part of the video that was watched. */
  addHistory: (hash: string, position: number) => write('/history/add', { hash, position }),
  // One video is removed by passing a list of one.
  removeHistory: (all: boolean, hashes: string[]) => writeRemoval('/history/remove', removal('', all, hashes)),
  getHistoryList: (lastId: number) =>
    read<{ histories: VideoModel[]; last_id: number }>('/history/list', laterOrTime(lastId)),
  getCommentList: (video_hash: string, lastId: number) =>
    read<Comments>('/comment/get', { video_hash, ...laterOrTime(lastId) }),
  addComment: (video_hash: string, content: string, mission?: MissionName) =>
    write('/comment/add', { video_hash, content }, { mission }),
};
