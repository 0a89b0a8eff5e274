import type { VideoModel } from '@/domain/models/video';
import { showComments } from '@/shared/comments/comment_sheet';

/** The comments below the film, which stays in sight. */
export const showFilmComments = (video: VideoModel): void =>
  void showComments(video, { height: 'calc(100cqh - 56.25cqw - var(--safe-top) - 24 * var(--dp))' });
