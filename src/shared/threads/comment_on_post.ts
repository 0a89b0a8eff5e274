import { CommunityAPI } from '@/core/services/api/api_community';
import { BlocObj } from '@/core/state/bloc_obj';
import { Thread } from '@/domain/models/community';
import { doOnce, type Outcome } from '../once/once';

/** What is said under a post. Reviews of novels are read by somebody before anyone can see that they are there. */
export type Saying = 'post comment' | 'review';

export const sayingOf = (post: Thread): Saying => (Thread.isNovel(post) ? 'review' : 'post comment');

export const commentOnPost = (hash: string, content: string, kind: Saying): Promise<Outcome | undefined> =>
  doOnce({
    thing: kind === 'review' ? { kind, hash, content } : { kind, hash, content, author: BlocObj.user.userId },
    name: kind === 'review' ? '提交书评' : '提交评论',
    send: (mission) => CommunityAPI.addComment(hash, content, mission),
  });
