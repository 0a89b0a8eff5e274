/*
 * Joins the paged comments of a video to the writer of a new one and reports what both learn to
 * the shared `commentCounts`. Loaded pages raise the count by what is visible; a comment that was
 * taken raises it too, unless it is reviewed first, and starts the list over.
 */
import { reasonOf } from '@/core/errors/reason_of';
import type { Comment } from '@/domain/models/community';
import type { VideoModel } from '@/domain/models/video';
import { PagedList } from '@/kit/paged/paged_list';
import { commentCounts } from './comment_counts';
import { type CommentModalDataSource, videoComments } from './comment_source';
import { CommentWriter } from './comment_writer';

/** The comments under one video, and the one that the viewer is writing. */
export class CommentController {
  readonly list: PagedList<Comment>;
  readonly reviewingIds = new Set<number>();
  readonly writer: CommentWriter;

  constructor(
    video: VideoModel,
    /** The service's comments on the video, unless said otherwise. */
    readonly source: CommentModalDataSource = videoComments(video.hash),
    onVipRequired?: () => void,
  ) {
    this.list = new PagedList<Comment>({ key: ({ id }) => id, load: (cursor) => this.load(cursor) });
    // Comments under review don't count: ids 6, 5 and 3 with 6 under review report 2.
    this.list.subscribe(() => {
      const out = this.list.state.items.filter(({ id }) => !this.reviewingIds.has(id));
      commentCounts.raise(video, out.length);
    });
    let before = 0;
    const submit = (text: string) => {
      // Taken before sending: if the count goes from 3 to 4 meanwhile because the list already
      // shows the new comment, `before + 1` is still 4, not 5.
      before = commentCounts.of(video);
      return source.submit(text);
    };
    const onTaken = () => {
      if (!source.isReviewed) commentCounts.raise(video, before + 1);
      if (!this.writer.disposed) void this.list.refresh();
    };
    this.writer = new CommentWriter({ ...source, about: source.liked, submit }, onTaken, onVipRequired);
  }

  dispose(): void {
    this.list.dispose();
    this.writer.dispose();
  }

  private async load(cursor: number | undefined) {
    try {
      const { items, lastId, reviewingIds } = await this.source.load(cursor);
      // Cleared only once a first page has arrived, so a failed refresh keeps the old marks.
      if (cursor === undefined) this.reviewingIds.clear();
      for (const id of reviewingIds) this.reviewingIds.add(id);
      return { items: [...items], next: Math.max(0, lastId) };
    } catch (error) {
      return { failure: reasonOf(error) };
    }
  }
}
