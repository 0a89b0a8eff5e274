import { useSyncExternalStore } from 'react';
import { ChangeNotifier } from '@/core/state/notifier';
import type { VideoModel } from '@/domain/models/video';

/** How many comments were written here since the records were fetched, by the video's hash. */
class CommentCounts extends ChangeNotifier {
  private readonly written = new Map<string, number>();

  of({ hash, ext_info }: VideoModel): number {
    return ext_info.comment_count + (this.written.get(hash) ?? 0);
  }

  add(hash: string): void {
    this.written.set(hash, (this.written.get(hash) ?? 0) + 1);
    this.notify();
  }
}

export const commentCounts = new CommentCounts();

/** Every view that shows the number of a video's comments agrees. */
export const useCommentCount = (video: VideoModel): number =>
  useSyncExternalStore(commentCounts.subscribe, () => commentCounts.of(video));
