import { longVideos } from './videos/long';
import { shortVideos } from './videos/short';

export interface Playable {
  clip: string;
  duration: number;
}

/** Everything that has a playlist, by hash. */
export const playables = new Map<string, Playable>(
  [...longVideos, ...shortVideos].map(({ hash, clip, duration }) => [hash, { clip, duration }]),
);
