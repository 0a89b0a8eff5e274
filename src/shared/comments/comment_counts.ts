import { useSyncExternalStore } from 'react';
import { ChangeNotifier } from '@/core/state/notifier';
import { isIdentity } from '@/domain/identity';

/** A video or a post. */
interface Discussed {
  hash: string;
  ext_info: { comment_count: number };
}

/** How many comments something has, by its hash, where more are known of than its record says. */
class CommentCounts extends ChangeNotifier {
  private readonly known = new Map<string, number>();

  of({ hash, ext_info }: Discussed): number {
    return Math.max(ext_info.comment_count, this.known.get(hash) ?? 0);
  }

  /** There are at least so many: they were seen, or one was written. */
  raise({ hash }: Discussed, count: number): void {
    if (count <= (this.known.get(hash) ?? 0) || !isIdentity(hash)) return;
    this.known.set(hash, count);
    this.notify();
  }
}

export const commentCounts = new CommentCounts();

/** Every view that shows the number of its comments agrees. */
export const useCommentCount = (of: Discussed): number =>
  useSyncExternalStore(commentCounts.subscribe, () => commentCounts.of(of));
