import { SocialAPI } from '@/core/services/api/api_community';
import type { Mark } from '@/core/state/viewer_marks';
import { rowsOf } from '@/core/utils/rows_of';
import { listUnder } from '@/domain/api_answer';
import { Comment } from '@/domain/models/community';
import { looseInt } from '@/domain/parse';
import { doOnce, type Outcome } from '../once/once';

export interface CommentModalPage {
  items: readonly Comment[];
  /** The cursor of the next page; below 1 there is none. */
  lastId: number;
  /** Comments of this page that others do not see yet. */
  reviewingIds: ReadonlySet<number>;
}

/** Where comments come from and go to, in place of the service's comments on videos. */
export interface CommentModalDataSource {
  /** The viewer's like of what is talked about. */
  readonly liked: Mark;
  load(cursor: number | undefined): Promise<CommentModalPage>;
  submit(text: string): Promise<Outcome | undefined>;
  /** Gets every error of the two others. */
  handleError?(error: unknown): void;
}

const none: ReadonlySet<number> = new Set();

/** The service's own comments on a video. */
export const videoComments = (hash: string): CommentModalDataSource => ({
  liked: `liked video ${hash}`,
  async load(cursor = 0) {
    const { code, data } = await SocialAPI.getCommentList(hash, cursor);
    if (code !== 1) throw new Error('评论加载失败');
    const items = rowsOf(listUnder(data ?? {}, 'comments'), Comment.fromJson, '评论');
    return { items, lastId: looseInt(data?.last_id) ?? 0, reviewingIds: none };
  },
  async submit(content) {
    const sent = await doOnce({ kind: 'film comment', hash, content });
    return sent?.state === 'refused' ? { ...sent, reason: `评论发布失败，${sent.reason}` } : sent;
  },
});
