import { VideoAPI } from '@/core/services/api/api_video';
import type { VideoModel } from '@/domain/models/video';
import { whyNot } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { videosOf } from '../widgets/videos_of';

/** All long videos, whatever their category. */
const longVideos = -2;

type Ranking = 'getTop24H' | 'getTop30Days' | 'getTopLike30Days';

/** A ranking of long videos, the first place first; it comes in one piece. */
export const rankingOf = (ranking: Ranking): PagedList<VideoModel> =>
  new PagedList<VideoModel>({
    key: ({ id }) => id,
    async load() {
      const { code, data, error } = await VideoAPI[ranking](longVideos);
      if (code === 1) return { items: videosOf(data), next: undefined };
      return { failure: whyNot('视频加载失败', error) };
    },
  });
