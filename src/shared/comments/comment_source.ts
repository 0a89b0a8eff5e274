import { SocialAPI } from '@/core/services/api/api_social';
import type { Mark } from '@/core/state/viewer_marks';
import { marks } from '@/core/state/viewer_marks';
import { rowsOf } from '@/core/utils/rows_of';
import { listUnder } from '@/domain/api_answer';
import { Comment } from '@/domain/models/community';
import { looseInt } from '@/domain/parse';
import { doOnce, type Outcome } from '../once/once';
import type { CommentPlace } from './comment_writer';

export interface CommentModalPage {
  items: readonly Comment[];
  /** The cursor of the next page; below 1 there is none. */
  lastId: number;
  /** Comments of this page that others do not see yet. */
  reviewingIds: ReadonlySet<number>;
}

/** Where the comments of a sheet come from and go to. */
export interface CommentModalDataSource extends Omit<CommentPlace, 'about'> {
  /** The viewer's like of what is talked about. */
  readonly liked: Mark;
  load(cursor: number | undefined): Promise<CommentModalPage>;
  /** Somebody reads them before they count. */
  readonly isReviewed?: boolean;
}

const none: ReadonlySet<number> = new Set();

/** Says that it is about a comment. */
export const refusedComment = (sent: Outcome | undefined): Outcome | undefined =>
  sent?.state === 'refused' ? { ...sent, reason: `评论发布失败，${sent.reason || '未知原因'}` } : sent;

/** The service's own comments on a video. */
export const videoComments = (hash: string): CommentModalDataSource => ({
  liked: marks.likedVideo(hash),
  thanks: '评论发布成功！',
  async load(cursor = 0) {
    const { code, data } = await SocialAPI.getCommentList(hash, cursor);
    if (code !== 1 || !data) throw new Error('评论加载失败');
    const items = rowsOf(listUnder(data, 'comments'), Comment.fromJson, '评论');
    return { items, lastId: looseInt(data?.last_id) ?? 0, reviewingIds: none };
  },
  submit: async (content) => refusedComment(await doOnce({ kind: 'film comment', hash, content })),
});
