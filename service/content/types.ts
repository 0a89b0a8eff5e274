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

export interface Named {
  id: number;
  name: string;
}

export interface Episode {
  id: number;
  no: number;
  hash: string;
  title: string;
  clip: string;
  duration: number;
  /** 0 is open to everybody. */
  price: number;
}

export interface Drama {
  id: number;
  hash: string;
  title: string;
  intro: string;
  /** Whole resource paths, upright and wide. */
  cover: string;
  wideCover: string;
  type: Named;
  tags: Named[];
  actors: string[];
  /** Of "hot", "new", "original", "explosive". */
  badges: string[];
  authorId: number;
  /** Of the first and of the newest episode. */
  age: number;
  latestAge: number;
  /** Planned episodes; `episodes` are out. */
  total: number;
  finished: boolean;
  /** 1 sells single episodes, 2 the whole drama for `wholePrice`. */
  payMode: 1 | 2;
  wholePrice: number;
  /** Told in the service's older form. */
  older: boolean;
  played: number;
  likes: number;
  favorites: number;
  episodes: Episode[];
  comments: Comment[];
}

export interface DramaChannel extends Named {
  isDefault: boolean;
  /** Kinds 1 to 3 are recommended, hottest and newest. */
  modules: { id: number; name: string; kind: number; dramaIds: number[] }[];
}
