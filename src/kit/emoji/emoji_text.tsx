import type { CSSProperties, ReactNode } from 'react';
import { splitEmoji } from './emoji_codes';
import styles from './emoji_text.module.css';

/** Draws the emoji codes of a text as pictures of one size, in design units; the rest stays as it is. */
class MySpecialTextSpanBuilder {
  constructor(private readonly size: number) {}

  build(text: string): ReactNode {
    return splitEmoji(text).map((part, place) =>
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

/** A text with its emoji. */
export const EmojiText = ({ size = 18, children }: { size?: number; children: string }) => (
  <>{new MySpecialTextSpanBuilder(size).build(children)}</>
);
