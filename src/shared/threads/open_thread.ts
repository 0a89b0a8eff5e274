import { navigator } from '@/core/router/navigator';
import { Thread } from '@/domain/models/community';

interface OpenThreadOptions {
  goToComment?: boolean;
  byPostId?: boolean;
}

/** Opens a post on its page, and a novel in the reader. */
export function openThread(thread: Thread, { goToComment = false, byPostId = false }: OpenThreadOptions = {}): void {
  const { id, hash } = thread;
  if (byPostId && id > 0) void navigator.push('/thread', { post_id: id, thread, gotocomment: goToComment });
  else if (Thread.isNovel(thread)) void navigator.push('/novel/detail', { hash });
  else void navigator.push('/thread', { thread, gotocomment: goToComment });
}
