/*
 * Decides between 'short' and 'long' by asking one source after another and stopping at the first
 * that answers. Undefined means "no answer" and hands the question on. The post's media lists come
 * before the post itself, and the film's ratio and duration count only when all of these are
 * silent. Within one record, size texts go before words, words before width and height, and those
 * before a ratio.
 */
import type { Thread } from '@/domain/models/community';
import { anyText, isObject, type JsonObject } from '@/domain/parse';

/** How a post's video fills the screen: upright and cut to fit, or turned and whole. */
export type CommunityVideoFullscreenMode = 'short' | 'long';
type Mode = CommunityVideoFullscreenMode | undefined;

/**
 * In these lists of keys the order is the precedence, since `first` stops at the first key whose
 * value can be read.
 */
const sizes = ['resolution', 'size', 'dimensions', 'dimension'];
const words = 'mode type video_type videoType content_type contentType orientation ratio_type ratioType'.split(' ');
const widths = ['width', 'w', 'video_width', 'videoWidth', 'cover_width', 'coverWidth'];
const heights = ['height', 'h', 'video_height', 'videoHeight', 'cover_height', 'coverHeight'];
const ratios = 'aspect_ratio aspectRatio ratio video_ratio videoRatio cover_ratio coverRatio'.split(' ');

/** Seconds up to which a video that says nothing else of itself counts as short. */
const longestShort = 180;

const isPositive = (value: number | undefined): value is number =>
  value !== undefined && value > 0 && Number.isFinite(value);

/**
 * A square counts as long, because 500 is not less than 500.
 */
const modeOf = (width: number, height: number): CommunityVideoFullscreenMode => (width < height ? 'short' : 'long');
/**
 * Measured against a height of 1, so 0.75 is short and 1 is long.
 */
const modeOfRatio = (ratio: number | undefined): Mode => (isPositive(ratio) ? modeOf(ratio, 1) : undefined);

/** The first answer that is one. */
function first<Item, Answer>(items: readonly Item[], read: (item: Item) => Answer | undefined): Answer | undefined {
  for (const item of items) {
    const answer = read(item);
    if (answer !== undefined) return answer;
  }
  return undefined;
}

const plain = (value: unknown): string => anyText(value).trim().toLowerCase();

/** "1080x1920" */
function modeOfSize(value: unknown): Mode {
  // "1080p" has no second number, so there is no match, and the empty array leaves both undefined;
  // `Number` makes them NaN, which fails the test below.
  const [, width, height] = /(\d+(?:\.\d+)?)\s*[x×*]\s*(\d+(?:\.\d+)?)/.exec(plain(value)) ?? [];
  return Number(width) > 0 && Number(height) > 0 ? modeOf(Number(width), Number(height)) : undefined;
}

function modeOfWord(value: unknown): Mode {
  const word = plain(value);
  // Upright words are tried first, so a text with words of both kinds is short.
  if (/short|vertical|portrait|竖|短视频/.test(word)) return 'short';
  return /long|horizontal|landscape|横|长视频/.test(word) ? 'long' : undefined;
}

/** 0.5625, "9:16" or "9/16" */
function numberOf(value: unknown): number | undefined {
  const text = plain(value);
  if (text === '') return undefined;
  const parts = text.split(text.includes(':') ? ':' : '/');
  // "16/9" becomes 16 / 9, about 1.78, and a lone "0.5625" is divided by 1. A blank side is made
  // NaN by hand, because `Number('')` would be 0.
  const [over = Number.NaN, under = 1] = parts.map((part) => (part.trim() === '' ? Number.NaN : Number(part)));
  const number = parts.length <= 2 ? over / under : Number.NaN;
  return isPositive(number) ? number : undefined;
}

function modeOfRecord(record: JsonObject): Mode {
  const numberUnder = (keys: readonly string[]) => first(keys, (key) => numberOf(record[key]));
  // The two are looked up apart from each other, so `w` may pair with `videoHeight`.
  const [width, height] = [numberUnder(widths), numberUnder(heights)];
  return (
    first(sizes, (key) => modeOfSize(record[key])) ??
    first(words, (key) => modeOfWord(record[key])) ??
    (width && height ? modeOf(width, height) : modeOfRatio(numberUnder(ratios)))
  );
}

const modeOfMedia = (media: unknown): Mode =>
  first(Array.isArray(media) ? media : [], (item) =>
    isObject(item) && plain(item.format) === 'video' ? modeOfRecord(item) : undefined,
  );

export const CommunityVideoModeResolver = {
  /** What the post says of its video, in one of many forms. */
  resolveFromThreadMetadata: ({ media, post }: Thread): Mode =>
    modeOfMedia(media) ?? modeOfMedia(post.media) ?? modeOfRecord(post),

  /** Failing that, what the film itself has shown; `ratio` is width by height, `duration` in seconds. */
  resolve: (thread: Thread, ratio?: number, duration = 0): CommunityVideoFullscreenMode =>
    CommunityVideoModeResolver.resolveFromThreadMetadata(thread) ??
    modeOfRatio(ratio) ??
    (Math.trunc(duration) <= longestShort ? 'short' : 'long'),
};
