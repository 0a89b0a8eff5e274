import { ArrowUp } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import type { EmojiWriting } from '../emoji/emoji_codes';
import { EmojiInput, type EmojiInputHandle } from '../emoji/emoji_input';
import { EmojiPanel, EmojiToggle, useEmojiKeyboard } from '../emoji/emoji_keyboard';
import { Icon } from '../widgets/icon';
import { Spinner } from '../widgets/spinner';
import styles from './talk_bar.module.css';

interface TalkBarProps {
  text: string;
  writing?: EmojiWriting;
  onChange: (text: string) => void;
  placeholder: string;
  onSend: () => void;
  /** What was said is still on its way, or the other side is still speaking. */
  disabled?: boolean;
  /** Turns in the send button while something is on its way. */
  busy?: boolean;
  /** Enter sends instead of beginning a new line. */
  sendsOnEnter?: boolean;
  longest?: number;
  /** Left of the field. */
  before?: ReactNode;
  /** A quiet line under it. */
  note?: string;
}

/** Where one writes in a conversation: text with emoji, and the button that sends it. */
export function TalkBar({
  text,
  writing,
  onChange,
  placeholder,
  onSend,
  disabled,
  busy,
  sendsOnEnter,
  longest,
  before,
  note,
}: TalkBarProps) {
  const input = useRef<EmojiInputHandle>(null);
  const keyboard = useEmojiKeyboard(input);
  return (
    <footer className={styles.bar} data-writing>
      <div className={styles.row}>
        {before}
        <div className={styles.field}>
          <EmojiInput
            ref={input}
            value={text}
            writing={writing}
            onChange={onChange}
            placeholder={placeholder}
            longest={longest}
            multiline={!sendsOnEnter}
            className={styles.input}
            testId="talk_input"
            onSubmit={onSend}
          />
          <EmojiToggle keyboard={keyboard} />
        </div>
        <button
          type="button"
          aria-label="发送"
          aria-busy={busy}
          className={styles.send}
          disabled={disabled}
          onMouseDown={(event) => event.preventDefault()}
          onClick={onSend}
        >
          {busy ? <Spinner size={18} /> : <Icon of={ArrowUp} size={22} />}
        </button>
      </div>
      {note && <p className={styles.note}>{note}</p>}
      <EmojiPanel keyboard={keyboard} writing={writing} onPick={(code) => input.current!.insert(code)} />
    </footer>
  );
}
