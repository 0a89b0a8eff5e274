import { navigator } from '@/core/router/navigator';
import type { ResultOf } from '@/core/router/routes';
import type { VideoModel } from '@/domain/models/video';

/** How the play page was left. */
export type PlayResult = ResultOf<'/longvideo_player'>;

/** Plays a long video on its page, from `position` seconds on. */
export const openVideo = (longVideoModel: VideoModel, position = 0): Promise<PlayResult | undefined> =>
  navigator.push('/longvideo_player', { longVideoModel, position });
