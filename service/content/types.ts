/** Money is in fen, `age` in minutes before now: the same seed gives the same world, and "today" stays today. */

export interface Creator {
  id: number;
  name: string;
  /** The picture behind `data/avatar/<md5 of id>`: a file of service/media without its ending, or empty. */
  avatar: string;
  signature: string;
  vipLevel: number;
  fans: number;
  follows: number;
  likes: number;
  province: string;
  /** Minutes since the account was opened. */
  age: number;
}

export interface Video {
  id: number;
  /** 32 hexadecimal digits; names the playlist. */
  hash: string;
  title: string;
  /** Resource path without its size: the client adds "_1.f1d", "_2.f1d" or "_3.f1d". */
  image: string;
  /** A file of service/media/clips, repeated until `duration` is full. */
  clip: string;
  width: number;
  height: number;
  long: boolean;
  /** -1 for short videos, else a `Category`. */
  category: number;
  creatorId: number;
  tags: string[];
  duration: number;
  age: number;
  /** 0 is free. */
  price: number;
  /** Seconds that a paid video shows before it is bought. */
  previewTime: number;
  played: number;
  likeCount: number;
  favoritesCount: number;
  buyCount: number;
  comments: Comment[];
}

/** Lists of them are oldest first. */
export interface Comment {
  authorId: number;
  content: string;
  age: number;
}

export interface Category {
  id: number;
  name: string;
}

/** A picture's name, or a record with its own `format`. */
export type PostMedia = string | Record<string, unknown>;

export interface Post {
  id: number;
  hash: string;
  authorId: number;
  title: string;
  content: string;
  /** 1 recommended, 3 novels, 4 nearby, 5 games. */
  board: number;
  tags: string[];
  media: PostMedia[];
  province: string;
  pinned: boolean;
  age: number;
  views: number;
  likes: number;
  rewards: number;
  /** What the whole text costs; 0 is free. */
  price: number;
  novel?: { book: string; chapter: string };
  comments: Comment[];
}
