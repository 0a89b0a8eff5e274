import { type Emoji, emojiList } from './emoji_list';

const byCode = new Map(emojiList.map((emoji) => [emoji.code, emoji]));

/** The emoji table: codes from "[1]" on, and the pictures that stand for them. */
export const EmojiUitl = {
  instance: new Map(emojiList.map(({ code, file }) => [code, file])) as ReadonlyMap<string, string>,
};

/** One that the client itself uses. */
export const emojiNamed = (name: string): Emoji => emojiList.find((emoji) => emoji.name === name)!;

/** Comments on rewards begin with it, and not every phone has a picture for it. */
const gift = '🎁';
byCode.set(gift, { ...emojiNamed('礼物'), code: gift });

/** Cuts a text into its emoji and what stands between them; brackets with anything else in them are plain text. */
export function splitEmoji(text: string): (string | Emoji)[] {
  const parts = text.split(/(\[[^[\]]{1,3}\]|🎁)/);
  const found = parts.map((part) => byCode.get(part) ?? part);
  return found.filter((part) => part !== '');
}

/** At most so many characters, without half an emoji at the end. */
export function cutEmojiText(text: string, most: number): string {
  let cut = '';
  for (const part of splitEmoji(text)) {
    const whole = typeof part === 'string' ? part : part.code;
    if (cut.length + whole.length <= most) cut += whole;
    else return typeof part === 'string' ? cut + part.slice(0, most - cut.length).replace(/[\uD800-\uDBFF]$/, '') : cut;
  }
  return cut;
}
