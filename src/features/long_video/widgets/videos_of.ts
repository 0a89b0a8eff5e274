import { appLog } from '@/core/utils/log_service';
import { VideoModel } from '@/domain/models/video';
import { type Kind, parseList } from '@/domain/parse';

/** The videos of an answer, without those that cannot be read. */
export const videosOf = (data: { list?: unknown } | undefined): VideoModel[] =>
  parseList(data?.list, VideoModel.fromJson as Kind<VideoModel>, (reason) => appLog(`影片无法读取：${reason.message}`));

/** Before the service's own words when a list cannot be had. */
export const whyNot = (what: string, error: string | undefined): string => `${what}：${error || '未知原因'}`;
