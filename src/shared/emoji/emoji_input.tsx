/*
 * Keeps a contentEditable element and the owner's `value` in step. A new `value` is laid out by
 * the first layout effect; what a person types goes through `read`, which holds it to `maxLength`
 * and reports it with `onChange`. Both ways meet in the `text` ref, the last text known to both
 * sides, so a reported text that comes back as `value` is not laid out again. Insertions from
 * outside and pasted text go through `insert`, which uses the `cursor` ref while the field has no
 * focus.
 */
import { type ClipboardEvent, type CSSProperties, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { cutEmojiText } from './emoji_codes';
import { cursorIn, fill, hasBareCode, htmlOf, putCursor, textIn, textOf } from './emoji_field';
import styles from './emoji_input.module.css';

export interface EmojiInputHandle {
  /** Puts a text at the cursor or over the selection; at the end where there never was a cursor. */
  insert(text: string): void;
  focus(): void;
  blur(): void;
}

interface EmojiInputProps {
  ref?: Ref<EmojiInputHandle>;
  /** With the codes of its emoji. */
  value: string;
  onChange: (text: string) => void;
  placeholder?: string;
  /**
   * Counted in the text with its codes, so an emoji written "[12]" takes four.
   */
  maxLength?: number;
  /** Enter begins a new line; otherwise it submits. */
  multiline?: boolean;
  /** Lines until it scrolls. */
  maxLines?: number;
  autoFocus?: boolean;
  onSubmit?: () => void;
  onPress?: () => void;
  testId?: string;
  className?: string;
}

/** A text field that shows emoji as pictures and keeps their codes. */
export function EmojiInput({
  ref,
  value,
  onChange,
  placeholder,
  maxLength = Number.POSITIVE_INFINITY,
  multiline = true,
  maxLines = 4,
  autoFocus,
  onSubmit,
  onPress,
  testId,
  className = '',
}: EmojiInputProps) {
  const field = useRef<HTMLDivElement>(null);
  // Undefined until the first layout effect, so that even an empty `value` is laid out once.
  const text = useRef<string>(undefined);
  // The last selection seen, for an `insert` that comes after the focus has gone elsewhere.
  const cursor = useRef<{ start: number; end: number }>(undefined);

  useLayoutEffect(() => {
    // Laying out the field's own text again would replace the content under the cursor at each
    // key.
    if (value === text.current) return;
    text.current = value;
    fill(field.current!, value);
    field.current!.dataset.empty = String(value === '');
    if (document.activeElement === field.current) putCursor(field.current!, value.length);
  }, [value]);

  // Has to stand after the effect above: layout effects run in order, and this one needs
  // `text.current` to be set.
  useLayoutEffect(() => {
    if (!autoFocus) return;
    field.current!.focus({ preventScroll: true });
    putCursor(field.current!, text.current!.length);
  }, [autoFocus]);

  /** Replaces the content, where the engine's own editing does not do. */
  const write = (next: string, at: number) => {
    // Leaves `text.current` alone. If it were set here, the `read` that follows in `insert` would
    // see no change and never call `onChange`.
    fill(field.current!, next);
    cursor.current = { start: at, end: at };
    if (document.activeElement === field.current) putCursor(field.current!, at);
  };

  /** Takes over what the person did; never while an input method is composing. */
  const read = () => {
    const element = field.current!;
    let next = textIn(element);
    // Taken before `write` replaces the content, which would lose the place.
    const at = cursorIn(element)?.end ?? next.length;
    if (next.length > maxLength) {
      next = cutEmojiText(next, maxLength);
      write(next, Math.min(at, next.length));
    } else if (hasBareCode(element)) write(next, at);
    element.dataset.empty = String(next === '');
    // Reading twice without a change in between, as input and composition end may cause, reports
    // only once.
    if (next === text.current) return;
    text.current = next;
    onChange(next);
  };

  const remember = () => {
    // Where no cursor is found in the field, the earlier one stays.
    cursor.current = cursorIn(field.current!) ?? cursor.current;
  };

  const insert = (added: string) => {
    const element = field.current!;
    const now = text.current!;
    const here = document.activeElement === element ? cursorIn(element) : undefined;
    const { start, end } = here ?? cursor.current ?? { start: now.length, end: now.length };
    // Refused as a whole, since a part of an emoji's code would be plain text. With 10 characters,
    // 3 of them selected and 4 to add, the result would be 11, too many for a `maxLength` of 10.
    if (now.length - (end - start) + added.length > maxLength) return;
    if (here) {
      // Only the engine's own command can be undone.
      document.execCommand('insertHTML', false, htmlOf(added));
      // The command raises an input event, and `onInput` then calls `read`.
      return;
    }
    write(now.slice(0, start) + added + now.slice(end), start + added.length);
    read();
  };

  useImperativeHandle(ref, () => ({
    insert,
    focus: () => field.current!.focus({ preventScroll: true }),
    blur: () => field.current!.blur(),
  }));

  const copy = (event: ClipboardEvent) => {
    const range = document.getSelection()?.getRangeAt(0);
    if (!range) return;
    event.preventDefault();
    // The pictures leave as their codes, so that they can be pasted again as text.
    event.clipboardData.setData('text/plain', textOf(range.cloneContents()));
    if (event.type === 'cut') document.execCommand('delete');
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: no field of the engine's shows pictures in its text.
    <div
      ref={field}
      role="textbox"
      tabIndex={0}
      contentEditable
      suppressContentEditableWarning
      aria-label={placeholder}
      aria-multiline={multiline}
      aria-placeholder={placeholder}
      data-placeholder={placeholder}
      data-testid={testId}
      enterKeyHint={multiline ? 'enter' : 'send'}
      className={`${styles.input} ${className}`}
      style={{ '--lines': maxLines } as CSSProperties}
      onInput={(event) => {
        // Rewriting the content in the middle of a composition would break it off;
        // `onCompositionEnd` reads the result instead.
        if (!(event.nativeEvent as InputEvent).isComposing) read();
      }}
      onCompositionEnd={read}
      onClick={onPress}
      onKeyUp={remember}
      onPointerUp={remember}
      onBlur={remember}
      onKeyDown={(event) => {
        // During a composition Enter belongs to the input method, which takes it to confirm its
        // suggestion.
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        if (!multiline) onSubmit?.();
        else if (text.current!.length < maxLength) document.execCommand('insertLineBreak');
      }}
      onCopy={copy}
      onCut={copy}
      onPaste={(event) => {
        event.preventDefault();
        const pasted = event.clipboardData.getData('text/plain').replaceAll('\r\n', '\n');
        // `insert` would refuse a text that is too long, so it is cut to the room first: with a
        // `maxLength` of 20, 18 used and 5 letters selected, 7 fit.
        const room = maxLength - text.current!.length + (document.getSelection()?.toString().length ?? 0);
        insert(cutEmojiText(multiline ? pasted : pasted.replaceAll('\n', ' '), Math.max(0, room)));
      }}
      onDrop={(event) => event.preventDefault()}
    />
  );
}
