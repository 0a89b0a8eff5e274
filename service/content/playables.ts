import { dramas } from './dramas/dramas';
import { fingerprint } from './seeded';
import { longVideos } from './videos/long';
import { shortVideos } from './videos/short';

interface Playable {
  clip: string;
  duration: number;
}

/** Ten seconds each, to stand before long videos. */
export const adFilms = ['cloud_sail_wide', 'balloons_wide'].map((clip) => ({
  hash: fingerprint(`ad ${clip}`),
  clip,
  duration: 10,
}));

const films = [...longVideos, ...shortVideos, ...dramas.flatMap((each) => each.episodes), ...adFilms];

/** Everything that has a playlist, by hash. */
export const playables = new Map<string, Playable>(films.map(({ hash, clip, duration }) => [hash, { clip, duration }]));
