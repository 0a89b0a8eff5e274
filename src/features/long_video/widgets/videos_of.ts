import { rowsOf } from '@/core/utils/rows_of';
import { listUnder } from '@/domain/api_answer';
import { VideoModel } from '@/domain/models/video';

/** The videos of an answer, without those that cannot be read. */
export const videosOf = (data: { list?: unknown } | undefined): VideoModel[] =>
  rowsOf(listUnder(data ?? {}, 'list'), VideoModel.fromJson, '影片');
