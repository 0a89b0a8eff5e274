import { navigator } from '@/core/router/navigator';
import type { VideoModel } from '@/domain/models/video';

/** What the play page takes: a whole video, from `position` seconds on. */
interface PlayArguments {
  longVideoModel: VideoModel;
  position: number;
}

/** How the play page was left. */
export interface PlayResult extends PlayArguments {
  isPlaying: boolean;
}

export const openVideo = (longVideoModel: VideoModel, position = 0): Promise<PlayResult | undefined> =>
  navigator.push<PlayResult>('/longvideo_player', { longVideoModel, position } satisfies PlayArguments);
