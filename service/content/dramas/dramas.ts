/*
 * Builds the drama catalogue when it is loaded: rows become dramas with episodes, and the dramas
 * are then sorted into channels of modules that hold only ids. Types and tags are numbered first,
 * because each drama looks its own up in those lists. Figures are seeded by the poster's name, so
 * they stay the same from start to start.
 */
import { creatorId } from '../creators';
import { pictureOf } from '../pictures';
import { counter, fingerprint, fraction } from '../seeded';
import { commentsOn } from '../talk/comments';
import type { Drama, DramaChannel, Episode, Named } from '../types';
import { type DramaRow, rows } from './rows';

/**
 * Ids follow the first appearance and repeats are dropped: a, b, a from 1 gives a 1 and b 2. A new
 * name early in the rows therefore renumbers later ones.
 */
const numbered = (names: string[], from: number): Named[] =>
  [...new Set(names)].map((name, at) => ({ id: from + at, name }));

const types = numbered(
  rows.map((row) => row.type),
  1,
);

/** What dramas can be looked for by. */
export const dramaTags = numbered(
  rows.flatMap((row) => row.tags),
  1,
);

/**
 * The name must be in the list, which holds here because both lists are made from the same rows.
 */
const named = (list: Named[], name: string) => list.find((each) => each.name === name)!;

/**
 * Only the `out` episodes released so far are made, all of `total` by default. Without a `price`,
 * one is worked out from `whole`: 1000 over 24 episodes gives 40, rounded to tens. Ids leave room
 * for 100 episodes; the 101st of drama 701 would take 70201, the first of 702.
 */
function makeEpisodes(row: DramaRow, id: number): Episode[] {
  const { poster, out = row.total, free = 0, names = [] } = row;
  return Array.from({ length: out }, (_, at) => ({
    id: id * 100 + at + 1,
    no: at + 1,
    hash: fingerprint(`episode ${poster} ${at}`),
    title: names[at] ?? '',
    clip: `scene_${poster.replaceAll('-', '_')}`,
    duration: 62 + Math.round(58 * fraction(`length ${poster} ${at}`)),
    price: at < free ? 0 : (row.price ?? Math.round(row.whole! / out / 10) * 10),
  }));
}

function makeDrama(row: DramaRow, at: number): Drama {
  const { poster, out = row.total } = row;
  const id = 701 + at;
  // A drama with nothing released yet is neither running nor finished.
  const isRunning = out > 0 && out < row.total;
  const latestAge = Math.round(60 + (isRunning ? 2_000 : 40_000) * fraction(`latest ${poster}`));
  // Puts 720 minutes, half a day, between episodes, so the drama is older than its latest one.
  const age = latestAge + out * 720;
  // Stays 0 when nothing is out. `liked` then reckons from 4,000 instead, so an announced drama
  // can still have likes.
  const played = out && counter(`played ${poster}`, 80_000, 9_000_000);
  const liked = (name: string, most: number) => Math.round((played || 4_000) * most * fraction(`${name} ${poster}`));
  return {
    id,
    hash: fingerprint(`drama ${poster}`),
    title: row.title,
    intro: row.intro,
    cover: pictureOf(`posters/${poster}`),
    wideCover: pictureOf(row.wide),
    type: named(types, row.type),
    tags: row.tags.map((tag) => named(dramaTags, tag)),
    actors: row.actors,
    badges: row.badges ?? [],
    authorId: creatorId(row.by),
    age,
    latestAge,
    total: row.total,
    finished: out === row.total,
    payMode: row.whole ? 2 : 1,
    wholePrice: row.whole ?? 0,
    older: row.older ?? false,
    played,
    likes: liked('likes', 0.09),
    favorites: liked('favourites', 0.06),
    episodes: makeEpisodes(row, id),
    comments: commentsOn(`drama ${poster}`, { tags: [], age, kinds: ['短剧'], most: 24 }),
  };
}

export const dramas: Drama[] = rows.map(makeDrama);

const ids = (list: Drama[]) => list.map((each) => each.id);
/**
 * Sorted as copies, since `sort` works in place and would disturb the row order of `dramas`.
 */
const hottest = [...dramas].sort((a, b) => b.played - a.played);
const newest = [...dramas].sort((a, b) => a.latestAge - b.latestAge);

/**
 * Channel ids start at 2, after the chosen one below. Module ids are built from them, so the first
 * call gives 21, 22 and 23. Filtering keeps the order of each list.
 */
function makeChannel(name: string, at: number, fits: (drama: Drama) => boolean): DramaChannel {
  const id = at + 2;
  const module = (kind: number, label: string, list: Drama[]) => ({
    id: id * 10 + kind,
    name: label,
    kind,
    dramaIds: ids(list.filter(fits)),
  });
  const modules = [module(1, '推荐', dramas), module(2, '最热', hottest), module(3, '最新', newest)];
  return { id, name, isDefault: false, modules };
}

const ofTypes =
  (...names: string[]) =>
  (drama: Drama) =>
    names.includes(drama.type.name);

/**
 * The free module also asks for at least one episode, because `every` is true for an empty list
 * and would let announced dramas in.
 */
export const dramaChannels: DramaChannel[] = [
  {
    id: 1,
    name: '精选',
    isDefault: true,
    modules: [
      { id: 11, name: '大家都在追', kind: 1, dramaIds: ids(hottest.slice(0, 9)) },
      { id: 12, name: '刚刚更新', kind: 1, dramaIds: ids(newest.slice(0, 6)) },
      { id: 13, name: '一口气看完', kind: 1, dramaIds: ids(dramas.filter((each) => each.finished)) },
      {
        id: 14,
        name: '全集免费',
        kind: 1,
        dramaIds: ids(dramas.filter((each) => each.episodes.length > 0 && each.episodes.every((one) => !one.price))),
      },
    ],
  },
  makeChannel('古风', 0, ofTypes('古装', '武侠', '修仙')),
  makeChannel('都市', 1, ofTypes('都市', '爱情', '青春', '年代', '文艺')),
  makeChannel('悬疑', 2, ofTypes('悬疑', '刑侦', '奇幻', '科幻')),
];
