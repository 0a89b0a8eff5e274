import { SendHorizontal } from 'lucide-react';
import { useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import type { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { Sheet } from '@/kit/dialogs/sheet';
import { EmojiInput, type EmojiInputHandle } from '@/kit/emoji/emoji_input';
import { EmojiGrid, EmojiToggle, QuickEmojis, useEmojiKeyboard } from '@/kit/emoji/emoji_keyboard';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './composer.module.css';

export interface ComposerState {
  /** Stays when the composer is closed, for the next time. */
  text: string;
  isSubmitting: boolean;
  inputError: string;
}

/** Holds the words that somebody writes, and sends them. */
export interface CommentWriter extends Pick<Store<ComposerState>, 'state' | 'subscribe' | 'set'> {
  readonly maxLength: number | undefined;
  readonly placeholder?: string;
  /** Under a post: over a darker page, and the button says what it does. */
  readonly isForPost?: boolean;
  /** True once the comment is taken. */
  submit(): Promise<boolean>;
}

/** Lets the person write a comment; closed without sending, it keeps their words for the next time. */
export const showCommentBottomSheet = (controller: CommentWriter): Entry => {
  controller.set({ inputError: '' });
  return navigator.open({
    kind: 'sheet',
    name: 'comment_composer',
    shade: controller.isForPost ? 0.5 : 0.3,
    view: (entry) => <Composer controller={controller} entry={entry} />,
  });
};

function Composer({ controller, entry }: { controller: CommentWriter; entry: Entry }) {
  const { text, isSubmitting, inputError } = useStore(controller);
  const input = useRef<EmojiInputHandle>(null);
  const keyboard = useEmojiKeyboard(input);
  const insert = (code: string) => input.current!.insert(code);
  const face = controller.isForPost ? '发送' : <Icon of={SendHorizontal} size={18} />;

  const send = async () => {
    if (!(await controller.submit())) {
      // The reason stands above the field, for whoever still sees it.
      const { inputError } = controller.state;
      if (!entry.isOpen && inputError) ToastService.error(inputError);
      return;
    }
    input.current?.blur();
    entry.close();
  };
  return (
    <Sheet>
      <section aria-label="写评论" className={controller.isForPost ? styles.post : ''}>
        {inputError && (
          <p className={styles.error} role="alert">
            {inputError}
          </p>
        )}
        <div className={styles.row}>
          <EmojiInput
            ref={input}
            autoFocus
            value={text}
            maxLength={controller.maxLength}
            placeholder={controller.placeholder ?? '写下你的评论...'}
            testId="comment_modal_input"
            className={styles.input}
            onChange={(next) => controller.set({ text: next })}
          />
          <EmojiToggle keyboard={keyboard} />
          <button
            type="button"
            aria-label="发送"
            aria-busy={isSubmitting}
            data-testid="comment_modal_send"
            className={styles.send}
            disabled={text === ''}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => void send()}
          >
            {isSubmitting ? <Spinner size={18} /> : face}
          </button>
        </div>
        {keyboard.isOpen ? <EmojiGrid height={keyboard.height} onPick={insert} /> : <QuickEmojis onPick={insert} />}
      </section>
    </Sheet>
  );
}
