import type { VideoModel } from '@/domain/models/video';
import { isObject, looseInt } from '@/domain/parse';
import type { Continuation } from '../feed/feed_sources';

/** What the player was opened with: a video at hand, one to be looked up, or nothing that it could play. */
export type PlayerRequest = { on: Continuation; rest: readonly VideoModel[] } & (
  | { kind: 'video'; video: VideoModel }
  | { kind: 'hash'; hash: string }
  | { kind: 'nothing'; text: string }
);

const isVideo = (value: unknown): value is VideoModel => isObject(value) && typeof value.hash === 'string';
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/** "listType" names the list in which the video stands; any other one goes on with recommendations. */
function continuationOf(given: Record<string, unknown>): Continuation {
  const lastId = looseInt(given.last_id) ?? 0;
  if (given.listType === 'searchResult')
    return { kind: 'search', keyword: textOf(given.keyword), sort: textOf(given.sort) || 'default', lastId };
  const userId = isVideo(given.videoModel) ? given.videoModel.ext_info.user_id : 0;
  if (given.listType === 'userVideos' && userId > 0) return { kind: 'creator', userId, lastId };
  return { kind: 'recommended' };
}

export function readArguments(args: unknown): PlayerRequest {
  const bare = { on: { kind: 'recommended' } as const, rest: [] };
  if (typeof args === 'string' && args.trim() !== '') return { ...bare, kind: 'hash', hash: args.trim() };
  if (!isObject(args)) return { ...bare, kind: 'nothing', text: '未提供任何参数' };
  const { videoModel, videoList, video_hash } = args;
  const rest = Array.isArray(videoList) ? videoList.filter(isVideo) : [];
  const on = continuationOf(args);
  if (isVideo(videoModel)) return { kind: 'video', video: videoModel, on, rest };
  const hash = textOf(video_hash).trim();
  if (hash !== '') return { kind: 'hash', hash, on, rest };
  return { ...bare, kind: 'nothing', text: '参数中未找到 videoModel 或 video_hash' };
}
