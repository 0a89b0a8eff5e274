/*
 * Shows the field in which a comment is written, as a sheet over the current page. The words, the
 * error and the sending state live in the `CommentWriter` that the caller passes in, not in the
 * component, so they outlast the sheet. Typing goes through `onChange` into the writer, the store
 * renders it back into the field, and the send button hands over to `writer.submit()`. Only a true
 * answer closes the sheet; after a false one it stays open with the text.
 */
import { SendHorizontal } from 'lucide-react';
import { useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { Sheet } from '@/kit/dialogs/sheet';
import { EmojiInput, type EmojiInputHandle } from '@/kit/emoji/emoji_input';
import { EmojiPanel, EmojiToggle, QuickEmojis, useEmojiKeyboard } from '@/kit/emoji/emoji_keyboard';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { type CommentWriter, placesOf } from './comment_writer';
import styles from './composer.module.css';

/** Lets the person write a comment; closed without sending, it keeps their words for the next time. */
export const showCommentBottomSheet = (writer: CommentWriter): Entry => {
  // The writer outlives the sheet, so the refusal of an earlier attempt would otherwise still
  // stand above the field.
  writer.set({ inputError: '' });
  return navigator.open({
    kind: 'sheet',
    name: 'comment_composer',
    shade: writer.place.isPost ? 0.5 : 0.3,
    view: (entry) => <Composer writer={writer} entry={entry} />,
  });
};

function Composer({ writer, entry }: { writer: CommentWriter; entry: Entry }) {
  const { text, isSubmitting, inputError } = useStore(writer);
  const { isPost, limit, isFieldLimited, placeholder = '写下你的评论...' } = writer.place;
  const input = useRef<EmojiInputHandle>(null);
  const keyboard = useEmojiKeyboard(input);
  // A pick can only come from the rendered panel, and the field is mounted beside it, so the
  // handle is there.
  const insert = (code: string) => input.current!.insert(code);
  const face = isPost ? '发送' : <Icon of={SendHorizontal} size={18} />;

  // Spaces alone leave the button enabled, but `submit` trims them and answers false without a new
  // message. A second press while one comment is on its way ends the same way, so nothing is sent
  // twice.
  const send = async () => {
    if (!(await writer.submit())) {
      // The reason stands above the field, for whoever still sees it.
      const { inputError } = writer.state;
      // Read from the store after the wait, because the `inputError` of the render is the one from
      // before sending.
      if (!entry.isOpen && inputError) ToastService.error(inputError);
      return;
    }
    input.current?.blur();
    entry.close();
  };
  return (
    <Sheet>
      <section aria-label="写评论" data-writing className={isPost ? styles.post : ''}>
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
            longest={isFieldLimited ? limit?.longest : undefined}
            sizeOf={placesOf}
            placeholder={placeholder}
            testId="comment_modal_input"
            className={styles.input}
            onChange={(next) => writer.set({ text: next })}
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
        <EmojiPanel keyboard={keyboard} row={<QuickEmojis onPick={insert} />} onPick={insert} />
      </section>
    </Sheet>
  );
}
