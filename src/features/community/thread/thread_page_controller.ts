import { CommunityAPI } from '@/core/services/api/api_community';
import { BasePageController } from '@/core/state/base_page_controller';
import { noAnswer } from '@/domain/api_answer';
import { Comment, Thread } from '@/domain/models/community';
import { anyText, intText, isObject, type JsonObject } from '@/domain/parse';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { commentCounts } from '@/shared/comments/comment_counts';

interface ThreadPageState {
  thread: Thread | undefined;
  /** Why there is nothing to read. */
  failure: string | undefined;
}

/** A post with what people say about it. */
export class ThreadPageController extends BasePageController<ThreadPageState> {
  readonly pageName = 'ThreadPage';
  readonly comments = new PagedList<Comment>({
    key: ({ id }) => id,
    load: async (cursor = 0) => {
      const answer = await CommunityAPI.getCommentList(this.state.thread!.hash, cursor);
      return answerPage(answer, 'comments', Comment.fromJson, '评论加载失败');
    },
  });
  /** Known before the post is there. */
  readonly awaitsNovel: boolean;
  /** It was opened by its number: what its card knew stands there until the post has come anew. */
  private readonly isRenewed: boolean;
  private readonly id: number;
  private readonly hash: string;

  constructor(args: JsonObject | undefined) {
    const given = isObject(args?.thread) ? (args.thread as unknown as Thread) : undefined;
    const isNovel = given !== undefined && Thread.isNovel(given);
    super({ thread: isNovel ? undefined : given, failure: undefined });
    this.awaitsNovel = isNovel;
    this.isRenewed = intText(args?.post_id) > 0;
    this.id = given?.id ?? intText(args?.post_id);
    this.hash = given?.hash ?? anyText(args?.thread_hash);
  }

  protected override async onInit(): Promise<void> {
    // Those that came since the post was fetched are counted too, here and on its card.
    this.comments.subscribe(() => {
      if (this.state.thread) commentCounts.raise(this.state.thread, this.comments.state.items.length);
    });
    if (!this.state.thread || this.isRenewed) await this.load();
  }

  /** Whether another try could bring the post. */
  get canLoad(): boolean {
    return this.id > 0 || this.hash !== '';
  }

  readonly load = async (): Promise<void> => {
    if (!this.canLoad) return this.set({ failure: '不存在的动态' });
    this.set({ failure: undefined });
    const { code, data, error } = await (this.id > 0
      ? CommunityAPI.getInfoById(this.id)
      : CommunityAPI.getInfo(this.hash));
    if (code === noAnswer && this.state.thread) return;
    try {
      if (code !== 1 || !isObject(data?.post)) throw new Error(error);
      const thread = Thread.fromApiPost(data.post);
      commentCounts.raise(thread, thread.ext_info.comment_count);
      this.set({ thread });
    } catch (reason) {
      this.set({ thread: undefined, failure: (reason as Error).message || '帖子已下架或不存在' });
    }
  };

  override dispose(): void {
    this.comments.dispose();
    super.dispose();
  }
}
