import { dramas } from './dramas/dramas';
import { longVideos } from './videos/long';
import { shortVideos } from './videos/short';

export interface Playable {
  clip: string;
  duration: number;
}

const films = [...longVideos, ...shortVideos, ...dramas.flatMap((each) => each.episodes)];

/** Everything that has a playlist, by hash. */
export const playables = new Map<string, Playable>(films.map(({ hash, clip, duration }) => [hash, { clip, duration }]));
