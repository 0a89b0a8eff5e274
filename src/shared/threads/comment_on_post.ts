import { Thread } from '@/domain/models/community';
import { doOnce, type Outcome } from '../once/once';

/** What is said under a post. Reviews of novels are read by somebody before anyone can see that they are there. */
export type Saying = 'post comment' | 'review';

export const sayingOf = (post: Thread): Saying => (Thread.isNovel(post) ? 'review' : 'post comment');

export const commentOnPost = (hash: string, content: string, kind: Saying): Promise<Outcome | undefined> =>
  doOnce({ kind, hash, content });
