import { flag, int, isObject, object, type RecordOf, record, text } from '../parse';
import { tagNames } from './tag';
import { followedUserExtInfo, UserExtInfo } from './user';

/** What belongs to the viewer and to the author of a video. */
export const VideoModelExtInfo = record({
  user_id: int,
  user_name: text,
  tags: tagNames,
  is_favorites: flag,
  is_follow: flag, // the viewer follows the author
  is_like: flag,
  is_buy: flag,
  you_price: int, // fen; the viewer's own price
  like_count: int,
  comment_count: int,
  favorites_count: int,
  user_ext_info: object(UserExtInfo),
});
export type VideoModelExtInfo = RecordOf<typeof VideoModelExtInfo>;

/** Videos in lists name their author in every case and carry the follow mark beside the author's counters. */
function parseExtInfo(value: unknown): VideoModelExtInfo {
  if (!isObject(value)) return VideoModelExtInfo.empty;
  const info = VideoModelExtInfo.fromJson(value);
  return {
    ...info,
    user_name: value.user_name == null ? `无名大侠${info.user_id}` : info.user_name,
    user_ext_info: followedUserExtInfo(value.user_ext_info, value),
  };
}

/** A long or short video. Its playlist is found by `hash`. */
const video = record(
  {
    id: int,
    image: text,
    hash: text,
    title: text,
    duration: int, // seconds
    played: int,
    add_time: int, // ms
    price: int, // fen; 1 and more: a paid video
    preview_time: int, // seconds of a paid video that anyone may watch
    check: int, // see VideoCheck
    category: int, // `shortVideos`, or the channel of a long one
    all_paid: int, // fen; what its author has earned with it
    buy_count: int,
    ext_info: parseExtInfo,
  },
  {
    checked: { m3u8: text.or(null), encoder: text.or(null) },
    unwritten: ['price', 'preview_time', 'category', 'all_paid', 'buy_count', 'ext_info'],
  },
);
export type VideoModel = RecordOf<typeof video>;

const placeholder = video.of({ preview_time: 30 });
export const VideoModel = {
  ...video,
  empty: placeholder,
  of: (values: Partial<VideoModel>): VideoModel => ({ ...placeholder, ...values }),
};

/** What the viewer pays, in fen: the full price where their own can't be read. Undefined where neither can. */
export const priceToPay = ({ price, ext_info }: Pick<VideoModel, 'price' | 'ext_info'>): number | undefined =>
  [ext_info.you_price, price].find((fen) => fen > 0);

/** The category of every short video, and of nothing else. */
export const shortVideos = -1;
export const isShort = ({ category }: Pick<VideoModel, 'category'>): boolean => category === shortVideos;

/** The way of an uploaded video to its viewers. */
export const VideoCheck = {
  published: 1,
  rejected: 0,
  inReview: -1,
  waitingForTranscoding: -3,
  transcoding: -4,
  transcodingFailed: -5,
} as const;

/** One tab of the long-video home. */
export interface LongVideoCategory {
  readonly id: number;
  readonly tabName: string;
  readonly tags: readonly string[];
  /** The channel behind the tab; 0 for a fixed tab. */
  readonly refChannelId: number;
  readonly isSystemDefault: boolean;
}
