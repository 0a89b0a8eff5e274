import type { VideoModel } from '@/domain/models/video';
import { isObject, looseInt } from '@/domain/parse';
import type { Continuation } from '../feed/feed_sources';

/** What the player was opened with: a video at hand, one to be looked up, or nothing that it could play. */
export type PlayerRequest = {
  /** The videos that its opener has at hand, after the first one. */
  rest: readonly VideoModel[];
  goOn: (from: VideoModel) => Continuation;
} & ({ kind: 'video'; video: VideoModel } | { kind: 'hash'; hash: string } | { kind: 'nothing'; text: string });

const isVideo = (value: unknown): value is VideoModel => isObject(value) && typeof value.hash === 'string';
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

const recommended = (): Continuation => ({ kind: 'recommended' });

/** "listType" names the list in which the video stands; any other one goes on with recommendations. */
function wayOn({ listType, keyword, sort, last_id }: Record<string, unknown>): PlayerRequest['goOn'] {
  const lastId = looseInt(last_id) ?? 0;
  if (listType === 'searchResult')
    return () => ({ kind: 'search', keyword: textOf(keyword), sort: textOf(sort) || 'default', lastId });
  if (listType === 'userVideos') return ({ ext_info }) => ({ kind: 'creator', userId: ext_info.user_id, lastId });
  return recommended;
}

export function readArguments(args: unknown): PlayerRequest {
  const bare = { rest: [], goOn: recommended };
  if (typeof args === 'string' && args.trim() !== '') return { ...bare, kind: 'hash', hash: args.trim() };
  if (!isObject(args)) return { ...bare, kind: 'nothing', text: '未提供任何参数' };
  const { videoModel, videoList, video_hash } = args;
  const rest = Array.isArray(videoList) ? videoList.filter(isVideo) : [];
  const goOn = wayOn(args);
  if (isVideo(videoModel)) return { kind: 'video', video: videoModel, goOn, rest };
  const hash = textOf(video_hash).trim();
  if (hash !== '') return { kind: 'hash', hash, goOn, rest };
  return { ...bare, kind: 'nothing', text: '参数中未找到 videoModel 或 video_hash' };
}
