import { rowsOf } from '@/core/utils/rows_of';
import { VideoModel } from '@/domain/models/video';

/** The videos of an answer, without those that cannot be read. */
export const videosOf = (data: { list?: unknown } | undefined): VideoModel[] =>
  rowsOf(data?.list, VideoModel.fromJson, '影片');
