import { VideoAPI } from '@/core/services/api/api_video';
import { shortVideos, VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';

/** The short videos that were watched most within a day. It comes as a whole. */
export class HotList extends PagedList<VideoModel> {
  constructor() {
    super({
      key: ({ hash }) => hash,
      load: async () => answerPage(await VideoAPI.getTop24H(shortVideos), 'list', VideoModel.fromJson, '热榜加载失败'),
    });
  }
}
