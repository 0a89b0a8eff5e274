import { VideoAPI } from '@/core/services/api/api_video';
import { VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';

/** The long or the short videos that the service finds for a keyword. */
export class FoundVideos extends PagedList<VideoModel> {
  private lastId = 0;
  keyword = '';
  private sort = 'default';

  constructor(readonly long: boolean) {
    super({
      key: ({ hash }) => hash,
      load: async (cursor = 0) => {
        const { keyword, sort } = this;
        const answer = await VideoAPI.search(keyword, sort, long, cursor);
        const page = answerPage(answer, 'list', VideoModel.fromJson, '视频加载失败');
        const isWanted = keyword === this.keyword && sort === this.sort;
        if (!('failure' in page) && isWanted) this.lastId = page.next ?? 0;
        return page;
      },
    });
  }

  /**
   * Starts anew with another keyword or order; what was asked for before is dropped. A list that nobody has seen yet
   * loads when it is first shown.
   */
  search(keyword: string, sort = 'default'): void {
    this.keyword = keyword;
    this.sort = sort;
    const { loading, failure } = this.state;
    if (this.refreshes > 0 || loading !== 'none' || failure !== undefined) void this.restart();
  }

  /** With these the short-video player goes on where this list ends. */
  get continuation() {
    return { listType: 'searchResult', keyword: this.keyword, sort: this.sort, last_id: this.lastId };
  }
}
