import { reasonOf } from '@/core/errors/reason_of';
import { SessionStore } from '@/core/globals/session_store';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { isHighestLevelMember } from '@/core/state/user_bloc';
import type { Comment } from '@/domain/models/community';
import type { VideoModel } from '@/domain/models/video';
import { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { commentCounts } from './comment_counts';
import { type CommentModalDataSource, videoComments } from './comment_source';
import type { ComposerState } from './composer';

/** Only comments of sources with a review have a limit. */
const longestComment = 500;

/** What was begun and not sent, by its person and what it is about; it outlives the sheet. */
const drafts = new Map<string, string>();

/** The comments under one video, and the one that the viewer is writing. */
export class CommentController extends Store<ComposerState> {
  readonly list: PagedList<Comment>;
  readonly reviewingIds = new Set<number>();
  readonly source: CommentModalDataSource;
  private readonly draft: string;

  constructor(
    readonly video: VideoModel,
    private readonly onVipRequired: () => void,
    /** Without it, the service's comments on the video. */
    readonly dataSource?: CommentModalDataSource,
  ) {
    super({ text: '', isSubmitting: false, inputError: '' });
    this.source = dataSource ?? videoComments(video.hash);
    this.draft = `${SessionStore.localData.user_guid} ${this.source.liked}`;
    this.set({ text: drafts.get(this.draft) ?? '' });
    // What is on its way is no draft any more.
    this.subscribe(() => drafts.set(this.draft, this.state.isSubmitting ? '' : this.state.text));
    this.list = new PagedList<Comment>({ key: ({ id }) => id, load: (cursor) => this.load(cursor) });
    this.list.subscribe(() => {
      const out = this.list.state.items.filter(({ id }) => !this.reviewingIds.has(id));
      commentCounts.raise(video, out.length);
    });
  }

  get maxLength(): number | undefined {
    return this.dataSource && longestComment;
  }

  /** Whether the person may write; otherwise they are shown the way to it. */
  mayWrite(): boolean {
    if (!UserSessionService.checkLogin()) return false;
    if (this.dataSource || isHighestLevelMember(BlocObj.user.currentUser)) return true;
    this.onVipRequired();
    return false;
  }

  /** True once the comment is taken: it then stands in the list, or waits for its review. */
  async submit(): Promise<boolean> {
    const text = this.dataSource ? this.state.text.trim() : this.state.text;
    if (text === '' || this.state.isSubmitting) return false;
    if (this.dataSource && [...text].length > longestComment) {
      this.set({ inputError: `评论最多${longestComment}字` });
      return false;
    }
    this.set({ isSubmitting: true, inputError: '' });
    const before = commentCounts.of(this.video);
    const sent = await this.source.submit(text);
    if (sent?.state !== 'done') {
      if (sent?.state === 'unclear') void sent.end?.then(({ state }) => state === 'done' && this.taken(text, before));
      if (this.disposed) {
        if (sent?.state === 'refused' && !drafts.get(this.draft)) drafts.set(this.draft, text);
        return false;
      }
      const inputError = sent?.reason ?? '';
      this.source.handleError?.(new Error(inputError));
      this.set({ isSubmitting: false, inputError });
      return false;
    }
    this.taken(text, before);
    if (this.disposed) return false;
    ToastService.success(this.dataSource ? '评论已提交，审核后展示' : '评论发布成功！');
    return true;
  }

  private taken(text: string, before: number): void {
    // Those of other sources are reviewed first.
    if (!this.dataSource) commentCounts.raise(this.video, before + 1);
    if (drafts.get(this.draft)?.trim() === text.trim()) drafts.delete(this.draft);
    if (this.disposed) return;
    // What was typed in the meantime stays.
    const isSame = this.state.text.trim() === text.trim();
    this.set({ isSubmitting: false, inputError: '', text: isSame ? '' : this.state.text });
    void this.list.refresh();
  }

  override dispose(): void {
    this.list.dispose();
    super.dispose();
  }

  private async load(cursor: number | undefined) {
    try {
      const { items, lastId, reviewingIds } = await this.source.load(cursor);
      if (cursor === undefined) this.reviewingIds.clear();
      for (const id of reviewingIds) this.reviewingIds.add(id);
      return { items: [...items], next: Math.max(0, lastId) };
    } catch (error) {
      if (!this.disposed) this.source.handleError?.(error);
      return { failure: reasonOf(error) };
    }
  }
}
