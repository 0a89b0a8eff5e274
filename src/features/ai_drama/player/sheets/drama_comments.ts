/*
 * Opens the shared comment sheet for a drama. That sheet works on videos, so the drama is dressed
 * up as one, and a data source sends loading and submitting to the drama's own service.
 */
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { marks } from '@/core/state/viewer_marks';
import { AiDramaComment, aiDramaResponseData } from '@/domain/models/ai_drama/answers';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { Comment } from '@/domain/models/community';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { showComments } from '@/shared/comments/comment_sheet';
import type { CommentModalDataSource } from '@/shared/comments/comment_source';
import { doOnce } from '@/shared/once/once';

/**
 * The time is multiplied by 1000, from seconds to milliseconds: 1700000000 becomes 1700000000000.
 */
const toComment = ({ id, userId, content, addTime, username }: AiDramaComment): Comment =>
  Comment.of({ id, user_id: userId, content, add_time: addTime * 1000, display_name: username });

/** The comments under a drama. A new one is read by somebody before others see it. */
const dramaComments = (dramaId: number): CommentModalDataSource => ({
  liked: marks.likedDrama(dramaId),
  thanks: '评论已提交，审核后展示',
  isForAll: true,
  isReviewed: true,
  limit: { longest: 500, refusal: '评论最多500字' },
  isFieldLimited: true,
  // lastId is taken from the answer itself and not from the last item. Pending comments stay among
  // the items, and their ids are also listed apart so that the sheet can tell them from the rest.
  async load(cursor) {
    const data = aiDramaResponseData(await AiDramaApiRepository.getComments(dramaId, cursor));
    const comments = AiDramaJson.parseList(data.comments, AiDramaComment.tryParse);
    return {
      items: comments.map(toComment),
      lastId: AiDramaJson.toInt(data.last_id),
      reviewingIds: new Set(comments.filter(({ isPending }) => isPending).map(({ id }) => id)),
    };
  },
  // The drama and the text together describe the deed that doOnce is given.
  submit: (content) => doOnce({ kind: 'drama comment', drama: dramaId, content }),
});

/**
 * The counts and the like are those of the drama record at the time of opening.
 */
export function showDramaComments({ id, hash, title, commentCount, likeCount, isLike }: AiDrama): void {
  const ext_info = VideoModelExtInfo.of({ comment_count: commentCount, like_count: likeCount, is_like: isLike });
  showComments(VideoModel.of({ id, hash, title, ext_info }), { dataSource: dramaComments(id) });
}
