import type { CSSProperties, ReactNode } from 'react';
import { type EmojiWriting, splitEmoji } from './emoji_codes';
import styles from './emoji_text.module.css';

/** Draws the emoji of a text as pictures of one size, in design units; the rest stays as it is. */
class MySpecialTextSpanBuilder {
  constructor(
    private readonly size: number,
    private readonly writing?: EmojiWriting,
  ) {}

  build(text: string): ReactNode {
    return splitEmoji(text, this.writing).map((part, place) =>
      typeof part === 'string' ? (
        part
      ) : (
        <img
          // biome-ignore lint/suspicious/noArrayIndexKey: a text is drawn as a whole.
          key={place}
          src={`/${part.file}`}
          alt={part.name}
          draggable={false}
          className={styles.emoji}
          style={{ '--size': this.size } as CSSProperties}
        />
      ),
    );
  }
}

interface EmojiTextProps {
  size?: number;
  writing?: EmojiWriting;
  children: string;
}

/** A text with its emoji. */
export const EmojiText = ({ size = 18, writing, children }: EmojiTextProps) => (
  <>{new MySpecialTextSpanBuilder(size, writing).build(children)}</>
);
