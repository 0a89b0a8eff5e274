import { VideoAPI } from '@/core/services/api_video';
import { VideoModel } from '@/domain/models/video';
import { answerPage } from '@/shared/paged/answer_page';
import { PagedList } from '@/shared/paged/paged_list';

const sort = 'default';

/** The long or the short videos under a tag. */
export class TaggedVideos extends PagedList<VideoModel> {
  private lastId = 0;
  private readonly keyword: string;

  constructor(tag: string, long: boolean) {
    super({
      key: ({ hash }) => hash,
      load: async (cursor = 0) => {
        const answer = await VideoAPI.search(this.keyword, sort, long, cursor);
        const page = answerPage(answer, 'list', VideoModel.fromJson, '视频加载失败');
        if (!('failure' in page)) this.lastId = page.next ?? 0;
        return page;
      },
    });
    this.keyword = `tag:${tag}`;
  }

  /** With these the player goes on where this list ends. */
  get continuation() {
    return { listType: 'searchResult', keyword: this.keyword, sort, last_id: this.lastId };
  }
}
