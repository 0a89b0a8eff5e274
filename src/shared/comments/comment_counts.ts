import { useSyncExternalStore } from 'react';
import { ChangeNotifier } from '@/core/state/notifier';
import type { VideoModel } from '@/domain/models/video';

/** How many comments a video has, by its hash, where more are known of than its record says. */
class CommentCounts extends ChangeNotifier {
  private readonly known = new Map<string, number>();

  of({ hash, ext_info }: VideoModel): number {
    return Math.max(ext_info.comment_count, this.known.get(hash) ?? 0);
  }

  /** There are at least so many: they were seen, or one was written. */
  raise(video: VideoModel, count: number): void {
    if (count <= this.of(video)) return;
    this.known.set(video.hash, count);
    this.notify();
  }
}

export const commentCounts = new CommentCounts();

/** Every view that shows the number of a video's comments agrees. */
export const useCommentCount = (video: VideoModel): number =>
  useSyncExternalStore(commentCounts.subscribe, () => commentCounts.of(video));
