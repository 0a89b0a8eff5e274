import { charactersOf } from '@/domain/characters';
import { type Emoji, emojiList } from './emoji_list';

const byCode = new Map(emojiList.map((emoji) => [emoji.code, emoji]));

/** One that the client itself uses. */
export const emojiNamed = (name: string): Emoji => emojiList.find((emoji) => emoji.name === name)!;

/** Comments on rewards begin with it, and not every phone has a picture for it. */
const gift = '🎁';
byCode.set(gift, { ...emojiNamed('礼物'), code: gift });

const bySign = new Map(emojiList.map((emoji) => [emoji.sign, { ...emoji, code: emoji.sign }]));
/** One that is joined to others, or has a tone of skin, is a different one. */
const anySign = new RegExp(`(?<!\\u200D)(${[...bySign.keys()].join('|')})(?![\\u200D\\u{1F3FB}-\\u{1F3FF}])`, 'u');

/**
 * How emoji stand in a text: comments and posts have this client's numbered codes, a text that others than this
 * client read has the signs that everybody knows.
 */
export type EmojiWriting = 'codes' | 'signs';

/** Cuts a text into its emoji and what stands between them; brackets with anything else in them are plain text. */
export function splitEmoji(text: string, writing: EmojiWriting = 'codes'): (string | Emoji)[] {
  const [known, any] = writing === 'codes' ? [byCode, /(\[[^[\]]{1,3}\]|🎁)/] : [bySign, anySign];
  return text
    .split(any)
    .map((part) => known.get(part) ?? part)
    .filter((part) => part !== '');
}

/** The text for others than this client, with the signs that everybody knows. */
export const withSigns = (text: string): string =>
  splitEmoji(text)
    .map((part) => (typeof part === 'string' ? part : part.sign))
    .join('');

/** What a person sees as one character each, also where a code stands for it. */
export const charactersWithEmoji = (text: string, writing?: EmojiWriting): string[] =>
  splitEmoji(text, writing).flatMap((part) => (typeof part === 'string' ? charactersOf(part) : [part.code]));
