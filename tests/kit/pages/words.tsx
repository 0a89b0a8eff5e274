/*
 * Lets somebody write a line with emoji and see it sent. The text stays a plain string in which an
 * emoji is a number in brackets, such as `[12]`; the input edits that string, the panel and the
 * quick row insert codes through the input's handle, and `EmojiText` draws the sent lines.
 */
import { useRef, useState } from 'react';
import { EmojiInput, type EmojiInputHandle } from '@/kit/emoji/emoji_input';
import { EmojiPanel, EmojiToggle, QuickEmojis, useEmojiKeyboard } from '@/kit/emoji/emoji_keyboard';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { Button } from '@/kit/widgets/button';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './kit.module.css';

/** Writing with emoji, as comments are written. */
export function Words() {
  const [text, setText] = useState('好看[12]！');
  // The first line mixes bracketed numbers with a piece of markup, so the treatment of both can be
  // seen without typing.
  const [sent, setSent] = useState<string[]>(['山顶的风[77]真大[999] <b>x</b>']);
  const input = useRef<EmojiInputHandle>(null);
  const keyboard = useEmojiKeyboard(input);
  // Goes through the handle and not through `setText`, which leaves the place of insertion to the
  // input. Without a mounted input it does nothing.
  const insert = (code: string) => input.current?.insert(code);
  return (
    <Scaffold
      title="文字与表情"
      footer={
        <>
          <div className={styles.composer}>
            <EmojiInput
              ref={input}
              value={text}
              onChange={setText}
              placeholder="说点什么..."
              longest={40}
              className={styles.field}
            />
            <EmojiToggle keyboard={keyboard} />
            <Button
              size="small"
              disabled={text.trim() === ''}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => {
                // React batches both updates, so the line appears and the field empties in one
                // redraw.
                setSent([...sent, text]);
                setText('');
              }}
            >
              发送
            </Button>
          </div>
          <EmojiPanel keyboard={keyboard} row={<QuickEmojis onPick={insert} />} onPick={insert} />
        </>
      }
    >
      <div className={styles.sheet}>
        <p data-testid="value">{JSON.stringify(text)}</p>
        {sent.map((one) => (
          <p key={one} className={styles.said}>
            <EmojiText>{one}</EmojiText>
          </p>
        ))}
      </div>
    </Scaffold>
  );
}
