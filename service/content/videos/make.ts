import { type CreatorKey, creatorId } from '../creators';
import { imageOf } from '../pictures';
import { counter, fingerprint, fraction } from '../seeded';
import { commentsOn } from '../talk/comments';
import type { Video } from '../types';

export interface VideoRow {
  /** A file of service/media without its ending. The video's hash comes from it, so no two share one. */
  cover: string;
  clip: string;
  title: string;
  by: CreatorKey;
  tags: string[];
  seconds: number;
  /** Price in fen and seconds of preview. */
  sale?: [price: number, preview: number];
}

/** Fills in what a row leaves out. Rows come newest first. */
export function makeVideo(row: VideoRow, id: number, index: number, kind: { long: boolean; category: number }): Video {
  const { cover, sale = [0, 0] } = row;
  const age = Math.round(22 + (index && index + 0.8 * fraction(`age ${cover}`)) ** 1.75 * 95);
  const reach = Math.min(1, 0.08 + age / 14_400);
  const played = Math.round(counter(`played ${cover}`, 9_000, 2_800_000) * reach);
  const share = (name: string, least: number, most: number) =>
    Math.round(played * (least + (most - least) * fraction(`${name} ${cover}`)));
  return {
    id,
    hash: fingerprint(`video ${cover}`),
    title: row.title,
    image: imageOf(cover),
    clip: row.clip,
    width: kind.long ? 640 : 360,
    height: kind.long ? 360 : 640,
    long: kind.long,
    category: kind.category,
    creatorId: creatorId(row.by),
    tags: row.tags,
    duration: row.seconds,
    age,
    price: sale[0],
    previewTime: sale[1],
    played,
    likeCount: share('like', 0.02, 0.11),
    favoritesCount: share('favourite', 0.004, 0.03),
    buyCount: sale[0] ? share('buy', 0.001, 0.006) : 0,
    comments: commentsOn(cover, { tags: row.tags, age }),
  };
}
