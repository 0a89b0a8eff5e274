import { navigator } from '@/core/router/navigator';
import type { ResultOf } from '@/core/router/routes';
import { isShort, type VideoModel } from '@/domain/models/video';

/** How the play page was left. */
export type PlayResult = ResultOf<'/longvideo_player'>;

/** Plays a long video on its page, from `position` seconds on. */
export const openVideo = (longVideoModel: VideoModel, position = 0): Promise<PlayResult | undefined> =>
  navigator.push('/longvideo_player', { longVideoModel, position });

/** Plays a video in the player of its kind; whatever is not short is long. */
export function playVideo(video: VideoModel): void {
  if (isShort(video)) void navigator.push('/shortvideo_player', { videoModel: video });
  else void openVideo(video);
}
