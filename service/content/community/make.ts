/*
 * Turns short handwritten rows into full posts. Whatever a row leaves out, such as age, views,
 * likes and comments, is derived from its author and text, so the same row gives the same post at
 * each start.
 */
import { type CreatorKey, creatorId, provinceOf } from '../creators';
import { imageOf, pictureName } from '../pictures';
import { counter, fingerprint, fraction } from '../seeded';
import { commentsOn } from '../talk/comments';
import type { Post, PostMedia } from '../types';
import { longVideos } from '../videos/long';
import { shortVideos } from '../videos/short';

/**
 * Only author, text, board and tags are required. `media` replaces `pictures` when both are given.
 */
export interface PostRow {
  by: CreatorKey;
  title?: string;
  text: string;
  /** A `Board` of the community. */
  board: number;
  tags: string[];
  /** Pictures by their file, such as "photos/cat". */
  pictures?: string[];
  media?: PostMedia[];
  pinned?: boolean;
  place?: string;
}

/** A film of this service inside a post, told in one of the forms that clients know. */
export function filmOf(cover: string, form: Record<string, unknown> = {}): PostMedia {
  // Finds the film by its cover, short ones first. The cover must belong to a film, or reading
  // `hash` throws.
  const video = [...shortVideos, ...longVideos].find((each) => each.image === imageOf(cover))!;
  return { name: video.hash, format: 'video', image: video.image, ...form };
}

export function makePost(row: PostRow, index: number): Post {
  // Seeds everything below, so changing the author or the first 40 characters gives the post a new
  // hash and new figures.
  const key = `${row.by} ${row.text.slice(0, 40)}`;
  const authorId = creatorId(row.by);
  // Later rows are older: index 0 gives 9, index 1 between 59 and 79 minus at most 10 either way,
  // that is 49 to 69.
  const age = Math.round(9 + index ** 1.6 * 50 * (0.8 + 0.4 * fraction(`age ${key}`)));
  // Young posts have had less time to be seen: a tenth of the views at first, all of them from age
  // 5,400.
  const reach = Math.min(1, 0.1 + age / 6_000);
  const views = Math.round(counter(`views ${key}`, 400, 260_000) * reach);
  return {
    id: 5001 + index,
    hash: fingerprint(`post ${key}`),
    authorId,
    title: row.title ?? '',
    content: row.text,
    board: row.board,
    tags: row.tags,
    media: row.media ?? (row.pictures ?? []).map(pictureName),
    province: row.place ?? provinceOf(authorId),
    pinned: row.pinned ?? false,
    age,
    views,
    likes: Math.round(views * (0.02 + 0.1 * fraction(`likes ${key}`))),
    rewards: Math.floor(9 * fraction(`rewards ${key}`) ** 3),
    price: 0,
    comments: commentsOn(key, {
      tags: [],
      age,
      kinds: (row.pictures?.length ?? 0) >= 3 ? ['帖子', '多图'] : ['帖子'],
      most: 30,
    }),
  };
}
