import { Keyboard, Smile } from 'lucide-react';
import { type CSSProperties, type ReactNode, type RefObject, useEffect, useState } from 'react';
import { watchFocus } from '@/platform/guest/fields';
import { phone } from '@/platform/phone';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import type { EmojiWriting } from './emoji_codes';
import type { EmojiInputHandle } from './emoji_input';
import styles from './emoji_keyboard.module.css';
import { emojiList } from './emoji_list';

/** Keyboards are told in page pixels. */
const smallest = 267;
const quick = [2, 62, 64, 67, 108, 25, 26, 52];

let tallest = smallest;

export interface EmojiKeyboard {
  isOpen: boolean;
  /** That of the tallest keyboard so far, so that nothing moves when one takes the other's place. */
  height: number;
  toggle(): Promise<void>;
  close(): void;
}

/** Lets emoji take the place of the typing keyboard; the field keeps its cursor. */
export function useEmojiKeyboard(field: RefObject<EmojiInputHandle | null>): EmojiKeyboard {
  const [isOpen, setOpen] = useState(false);
  const [height, setHeight] = useState(tallest);
  useEffect(() => {
    const follow = () => {
      tallest = Math.max(tallest, phone.keyboard.value);
      setHeight(tallest);
      if (phone.keyboard.value > 0) setOpen(false);
    };
    follow();
    return phone.keyboard.subscribe(follow);
  }, []);
  useEffect(() => {
    if (!isOpen) return;
    const close = () => setOpen(false);
    phone.ownKeys.value = close;
    // Whoever turns to something else has done with it; its own keys leave the focus where it is.
    const stop = watchFocus(close);
    return () => {
      stop();
      if (phone.ownKeys.value === close) phone.ownKeys.value = undefined;
    };
  }, [isOpen]);
  return {
    isOpen,
    height,
    async toggle() {
      if (isOpen) {
        field.current?.focus();
        await phone.showKeyboard();
        return;
      }
      // Both move at once, so that the field stays where it is.
      setOpen(true);
      await phone.hideKeyboard();
    },
    close: () => setOpen(false),
  };
}

export const EmojiToggle = ({ keyboard }: { keyboard: EmojiKeyboard }) => (
  <IconButton label={keyboard.isOpen ? '键盘' : '表情'} keepsFocus onClick={() => void keyboard.toggle()}>
    <Icon of={keyboard.isOpen ? Keyboard : Smile} size={24} />
  </IconButton>
);

interface PickProps {
  /** Gets what the text holds in its place, such as "[12]". */
  onPick: (code: string) => void;
  writing?: EmojiWriting;
  className?: string;
}

interface PanelProps extends PickProps {
  keyboard: EmojiKeyboard;
  /** What stands there while the typing keyboard is up. */
  row?: ReactNode;
}

/** Comes and goes as the typing keyboard goes and comes, and what is above both stays. */
export const EmojiPanel = ({ keyboard: { isOpen, height }, row, className = '', ...pick }: PanelProps) => (
  <div
    className={`${styles.panel} ${row ? styles.withRow : ''} ${className}`}
    data-open={isOpen || undefined}
    style={{ '--keys': `${height}px` } as CSSProperties}
  >
    {isOpen ? <EmojiGrid {...pick} /> : row}
  </div>
);

/** All emoji, seven in a row. */
const EmojiGrid = ({ onPick, writing }: PickProps) => (
  <section className={styles.grid} aria-label="表情">
    {emojiList.map((emoji) => (
      <EmojiKey key={emoji.code} emoji={emoji} writing={writing} onPick={onPick} />
    ))}
  </section>
);

/** The eight that are used most, in one row. */
export const QuickEmojis = ({ onPick, className = '' }: PickProps) => (
  <div className={`${styles.quick} ${className}`}>
    {quick.map((number) => (
      <EmojiKey key={number} emoji={emojiList[number - 1]!} onPick={onPick} />
    ))}
  </div>
);

const EmojiKey = ({ emoji, writing, onPick }: PickProps & { emoji: (typeof emojiList)[number] }) => (
  <button
    type="button"
    aria-label={emoji.name}
    onMouseDown={(event) => event.preventDefault()}
    onClick={() => onPick(writing === 'signs' ? emoji.sign : emoji.code)}
  >
    <img src={`/${emoji.file}`} alt="" loading="lazy" draggable={false} />
  </button>
);
