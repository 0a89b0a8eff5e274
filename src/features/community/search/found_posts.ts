import { CommunityAPI } from '@/core/services/api/api_community';
import { isNovelBoard } from '@/data/repositories/novel_repository';
import type { CommunitySearchItem } from '@/domain/models/community_search';
import { parseFound } from '@/domain/models/community_search';
import { anObject } from '@/domain/parse';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';

export type PostSort = 'default' | 'new' | 'hot';

/** Posts and novels that hold a keyword. */
export class FoundPosts extends PagedList<CommunitySearchItem> {
  keyword = '';
  /** The keyword for which the rows were found. */
  answered = '';
  private sort: PostSort = 'default';

  constructor() {
    super({
      key: ({ thread }) => thread.hash,
      load: async (cursor = 0) => {
        const { keyword } = this;
        const answer = await CommunityAPI.search(keyword, cursor, this.sort);
        if (keyword === this.keyword) this.answered = keyword;
        return answerPage(answer, 'list', (post) => parseFound(anObject(post), isNovelBoard), '社区搜索失败');
      },
    });
  }

  /** Starts anew; what was asked for before is dropped. */
  search(keyword: string, sort: PostSort): void {
    this.keyword = keyword;
    this.sort = sort;
    void this.restart();
  }
}
