import { navigator } from '@/core/router/navigator';
import { Thread } from '@/domain/models/community';
import { parseNovel } from '@/domain/models/novel';
import { ThreadItem } from '@/shared/threads/thread_item';
import { NovelCard } from '../novel/novel_card';

/** A post in a list that mixes novels with all others; its page loads it anew. */
export function CommunityPostCard({ thread }: { thread: Thread }) {
  if (!Thread.isNovel(thread)) return <ThreadItem compact openByPostId thread={thread} />;
  const { id, hash } = thread;
  const open = () => void navigator.push('/thread', { thread, ...(id > 0 ? { post_id: id } : { thread_hash: hash }) });
  return <NovelCard novel={parseNovel(thread.post)} onPress={open} />;
}
