/*
 * Loads posts one batch at a time. Before a refresh, exchange stores the ids of the shown posts,
 * and the load callback sends them along so that the service can answer with others.
 */
import { CommunityAPI } from '@/core/services/api/api_community';
import { Thread } from '@/domain/models/community';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';

const mostExcluded = 20;

/** One batch of posts at a time. */
export class DiscoverController extends PagedList<Thread> {
  private excluded: number[] = [];

  constructor() {
    super({
      key: ({ hash }) => hash,
      load: async () => {
        const answer = await CommunityAPI.discover(this.excluded);
        // next stands after the spread, so it overrides what answerPage gives: a batch names no
        // following page.
        return { ...answerPage(answer, 'list', Thread.fromApiPost, '加载失败'), next: undefined };
      },
    });
  }

  /** Others than those that are shown. */
  async exchange(): Promise<boolean> {
    const ids = this.state.items.map(({ id }) => id).filter((id) => id >= 1);
    this.excluded = [...new Set(ids)].slice(0, mostExcluded);
    return this.refresh().finally(() => {
      // Emptied after a failure too, so a later plain refresh excludes nothing.
      this.excluded = [];
    });
  }
}
