import { CommunityAPI } from '@/core/services/api/api_community';
import { BlocObj } from '@/core/state/bloc_obj';
import { rowsOf } from '@/core/utils/rows_of';
import type { ApiAnswer } from '@/domain/api_answer';
import { Comment } from '@/domain/models/community';
import { publishOnce } from '../uploading/publish_once';

const newestComments = async (postHash: string): Promise<Comment[]> =>
  rowsOf((await CommunityAPI.getCommentList(postHash, 0)).data?.comments, Comment.fromJson, '评论');

/** Says something under a post, once also where the answer is lost. */
export const commentOnPost = (postHash: string, text: string): Promise<ApiAnswer> =>
  publishOnce(
    () => CommunityAPI.addComment(postHash, text),
    () => newestComments(postHash),
    ({ user_id, content }) => user_id === BlocObj.user.userId && content === text,
  );
