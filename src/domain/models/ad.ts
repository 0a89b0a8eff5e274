/*
 * Turns loosely typed advertisement JSON into records and tells where a general advertisement
 * belongs. `Ad` adds placement helpers to its parser, while the two video kinds spread one shared
 * set of fields and differ in what they read from `ext_info`.
 */
import { type JsonObject, type Kind, looseInt, looseObject, type RecordOf, record, text, truth, whole } from '../parse';

/** Where advertisements stand, and the names by which older ones say the same. */
const adPositions = {
  popup: '弹窗',
  recommend_page_top_large_image: '推荐页顶部大图',
  recommend_page_top_small_image: '推荐页顶部小图',
  long_video_list_embed: '长视频列表嵌入',
  long_video_play_page: '长视频播放页',
  long_video_play_page_recommend: '长视频播放页推荐',
  player_pause: '播放器暂停',
  short_video_bottom_text: '短视频底部文字',
  community_list_embed: '社区列表嵌入',
  profile_center: '个人中心',
} as const;
export type AdPosition = keyof typeof adPositions;

/** A loosely written number: `absent` without the key, `unreadable` for what is no number. */
const looseIntOr =
  <A, U>(absent: A, unreadable: U): Kind<number | A | U> =>
  (value) =>
    value === undefined ? absent : (looseInt(value) ?? unreadable);

const ad = record({
  id: whole,
  name: text,
  description: text,
  // A text is kept as it stands, so `plan` may be a string or a number here; what is neither
  // becomes 0.
  plan: (value): string | number => (typeof value === 'string' ? value : (looseInt(value) ?? 0)),
  url: text,
  show: truth,
  image_url: text,
  video_url: text.or(null),
  weight: whole,
  display_position: text,
  advertisement_type: whole,
  jump_type: looseIntOr(null, 0),
  ext_info: looseObject as Kind<JsonObject>,
  status: looseIntOr(0, -1),
});
export type Ad = RecordOf<typeof ad>;

export const Ad = {
  ...ad,
  // A stated position decides alone, and the name is compared when the position is blank: '' with
  // the name '弹窗' matches `popup`, but 'player_pause' with that name does not.
  matchesDisplayPosition(item: Ad, position: AdPosition): boolean {
    const stated = item.display_position.trim();
    return stated === '' ? item.name === adPositions[position] : stated === position;
  },
  shortVideoBottomTextContent(item: Ad): string {
    // An entry matched through a blank position has the place's label as its name, so its words
    // are taken from the description.
    return item.display_position.trim() === 'short_video_bottom_text' ? item.name : item.description;
  },
};

export const SplashAd = record({ id: whole, target_url: text, image_url: text });
export type SplashAd = RecordOf<typeof SplashAd>;

/**
 * A change here reaches both video kinds. `status` falls back to 1, whereas `Ad` reads an absent
 * one as 0.
 */
const videoAdFields = {
  id: whole,
  name: text,
  description: text,
  plan: whole,
  url: text,
  show: truth,
  image_url: text,
  weight: whole,
  display_position: text,
  advertisement_type: whole,
  status: whole.or(1),
  display_terminal: text,
  audience: text,
  jump_type: looseIntOr(null, 0),
  ios_url: text,
  android_url: text,
  h5_url: text,
  is_parameter: truth,
  jump_column: whole,
  post_category_id: whole,
  post_id: whole,
};

const ShortVideoAdExtInfo = record({
  author_name: text,
  author_avatar: text,
  button_text: text,
  cover_url: text,
  video_hash: text,
});

/** An advertisement between short videos. */
export const ShortVideoAd = record({
  ...videoAdFields,
  ext_info: (value) => ShortVideoAdExtInfo.fromJson(looseObject(value)),
});
export type ShortVideoAd = RecordOf<typeof ShortVideoAd>;

const VideoHeaderAdExtInfo = record({ video_hash: text });

/** An advertisement before a long video. */
export const VideoHeaderAd = record({
  ...videoAdFields,
  ext_info: (value) => VideoHeaderAdExtInfo.fromJson(looseObject(value)),
});
export type VideoHeaderAd = RecordOf<typeof VideoHeaderAd>;
