import { type Emoji, emojiList } from './emoji_list';

const byCode = new Map(emojiList.map((emoji) => [emoji.code, emoji]));

/** The emoji table: codes from "[1]" on, and the pictures that stand for them. */
export const EmojiUitl = {
  instance: new Map(emojiList.map(({ code, file }) => [code, file])) as ReadonlyMap<string, string>,
};

/** Cuts a text into its emoji and what stands between them; brackets with anything else in them are plain text. */
export function splitEmoji(text: string): (string | Emoji)[] {
  const parts = text.split(/(\[[^[\]]{1,3}\])/);
  const found = parts.map((part) => byCode.get(part) ?? part);
  return found.filter((part) => part !== '');
}
