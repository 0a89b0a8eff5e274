import { Thread } from '@/domain/models/community';
import { refusedComment } from '../comments/comment_source';
import { CommentWriter } from '../comments/comment_writer';
import { showCommentBottomSheet } from '../comments/composer';
import { doOnce, type Outcome } from '../once/once';

export const longestComment = 255;

/** What is said under a post. Reviews of novels are read by somebody before anyone can see that they are there. */
export const commentOnPost = (post: Thread, content: string): Promise<Outcome | undefined> =>
  doOnce({ kind: Thread.isNovel(post) ? 'review' : 'post comment', hash: post.hash, content });

/** Answers what opens the field for a comment on this post; `onSent` runs when one was taken at once. */
export function commentsOn(post: Thread, onSent: () => void): () => void {
  const place = {
    about: `post ${post.hash}`,
    submit: async (text: string) => refusedComment(await commentOnPost(post, text)),
    thanks: '评论已提交审核',
    limit: { longest: longestComment, refusal: `评论最多 ${longestComment} 字` },
    placeholder: '说点什么...',
    isPost: true,
  };
  const writer = new CommentWriter(place, (isLate) => isLate || onSent());
  const open = () => {
    if (writer.mayWrite(open)) showCommentBottomSheet(writer);
  };
  return open;
}
