import type { AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { yuan } from '@/shared/money/money';

const length = 30;

/** Episode numbers from the first to the last one, both included. */
type Segment = readonly [first: number, last: number];

/** Long dramas are listed thirty numbers at a time. */
export function segmentsOf(episodes: readonly AiDramaEpisode[]): Segment[] {
  const first = episodes[0]?.episodeNo;
  const last = episodes.at(-1)?.episodeNo;
  if (first === undefined || last === undefined) return [];
  if (episodes.length <= length) return [[first, last]];
  return Array.from(
    { length: Math.ceil(last / length) },
    (_, at): Segment => [at * length + 1, Math.min(last, (at + 1) * length)],
  ).filter(([, end]) => end >= first);
}

export const isWithin = ([first, last]: Segment, { episodeNo }: { episodeNo: number }): boolean =>
  first <= episodeNo && episodeNo <= last;

/** What it costs this viewer; some can only be unlocked with the whole drama. */
export const priceLabel = ({ hasAccessFlags, isFree, price, youPrice }: AiDramaEpisode): string =>
  hasAccessFlags && !isFree && price === 0 ? '待解锁' : `¥${yuan(youPrice)}`;
