import { CommunityAPI } from '@/core/services/api/api_community';
import { post } from '@/core/services/api/api_request';
import { BlocObj } from '@/core/state/bloc_obj';
import { rowsOf } from '@/core/utils/rows_of';
import { Comment } from '@/domain/models/community';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { fenOf } from '../money/money';
import { type Payment, payByMark } from '../paying/pay_once';
import { commentOnPost } from './comment_on_post';

const rewardComment = 1;

/** "0.005" is a fen, what is less is nothing. */
export const rewardFen = (yuan: string): number => (fenOf(yuan) ?? 0) + Number(/\.\d\d[5-9]/.test(yuan));

/** 1000 → "10.0" */
const plainYuan = (fen: number): string => (fen % 100 === 0 ? `${fen / 100}.0` : String(fen / 100));

/** Every reward leaves a comment: the newest one tells whether another went out. */
async function newestReward(hash: string): Promise<number | undefined> {
  const { code, data } = await CommunityAPI.getCommentList(hash, 0);
  if (code !== 1) return undefined;
  const comments = rowsOf(data?.comments, Comment.fromJson, '评论');
  const isMine = ({ type, user_id }: Comment) => type === rewardComment && user_id === BlocObj.user.userId;
  return Math.max(0, ...comments.filter(isMine).map(({ id }) => id));
}

/** Pays the author of a post. Undefined while an earlier reward of the same post is on its way. */
export const reward = (postId: number, postHash: string, fen: number): Promise<Payment<object> | undefined> =>
  payByMark({
    item: `reward ${postId}`,
    sum: fen,
    loading: '打赏中...',
    accepted: [0],
    refusal: '打赏失败，请稍后重试',
    mark: () => newestReward(postHash),
    pay: () => post('/community/reward', { post_id: postId, amount: fen }),
  });

/**
 * What the person says with it, as a comment. Whether it can be posted changes nothing about the reward, and their
 * words are offered again until they stand there or are given up.
 */
export async function sayWithReward(postHash: string, fen: number, message: string): Promise<void> {
  for (;;) {
    const { code, error } = await commentOnPost(postHash, `🎁 打赏了 ¥${plainYuan(fen)}\n${message}`);
    if (code === 1) return;
    const text = `留言“${message}”未能发出${error ? `：${error}` : ''}`;
    if (!(await KxDialog.ask({ title: '打赏已成功', text, yes: '重新发送', cancel: '不发了' }))) return;
  }
}
