import { dramas } from './dramas/dramas';
import { fingerprint } from './seeded';
import { longVideos } from './videos/long';
import { shortVideos } from './videos/short';

interface Playable {
  clip: string;
  duration: number;
}

/** Ten seconds each, to stand before long videos. */
export const adFilms = [
  { clip: 'cloud_sail_wide', image: 'covers/cloud-sail' },
  { clip: 'balloons_wide', image: 'covers/balloons' },
].map(({ clip, image }) => ({
  hash: fingerprint(`ad ${clip}`),
  clip,
  image,
  duration: 10,
}));

const films = [...longVideos, ...shortVideos, ...dramas.flatMap((each) => each.episodes), ...adFilms];

/** Everything that has a playlist, by hash. */
export const playables = new Map<string, Playable>(films.map(({ hash, clip, duration }) => [hash, { clip, duration }]));
