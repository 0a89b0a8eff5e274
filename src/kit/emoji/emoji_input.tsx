import { type CSSProperties, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { withFrame } from '@/core/services/monitoring/drawn_frames';
import type { Limits } from '../forms/edit';
import type { EmojiWriting } from './emoji_codes';
import { EmojiEditor } from './emoji_editor';
import styles from './emoji_input.module.css';

export interface EmojiInputHandle {
  /** Puts a text at the cursor or over the selection; at the end where there never was a cursor. */
  insert(text: string): void;
  focus(): void;
  blur(): void;
}

interface EmojiInputProps extends Pick<Limits, 'longest' | 'sizeOf'> {
  ref?: Ref<EmojiInputHandle>;
  /** With what stands for its emoji. */
  value: string;
  writing?: EmojiWriting;
  onChange: (text: string) => void;
  placeholder?: string;
  /** Enter begins a new line; otherwise it submits. */
  multiline?: boolean;
  /** Lines until it scrolls. */
  maxLines?: number;
  autoFocus?: boolean;
  onSubmit?: () => void;
  testId?: string;
  className?: string;
}

/** A text field that shows emoji as pictures and keeps their codes. */
export function EmojiInput({
  ref,
  value,
  writing,
  onChange,
  placeholder,
  longest,
  sizeOf,
  multiline = true,
  maxLines = 4,
  autoFocus,
  onSubmit,
  testId,
  className = '',
}: EmojiInputProps) {
  const field = useRef<HTMLDivElement>(null);
  const options = { onChange, longest, sizeOf, multiline, writing };
  const [editor] = useState(() => new EmojiEditor(field, options));
  useLayoutEffect(() => editor.follow(options, value));
  useLayoutEffect(() => (autoFocus ? withFrame(() => editor.focus()) : undefined), [editor, autoFocus]);
  useImperativeHandle(ref, () => ({
    insert: (text) => editor.put(text),
    focus: () => editor.focus(),
    blur: () => field.current!.blur(),
  }));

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
      onInput={editor.read}
      onCompositionEnd={editor.read}
      onKeyUp={editor.remember}
      onPointerUp={editor.remember}
      onBlur={editor.remember}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        if (multiline) document.execCommand('insertLineBreak');
        else onSubmit?.();
      }}
      onCopy={editor.copy}
      onCut={editor.copy}
      onPaste={editor.paste}
      onDrop={(event) => event.preventDefault()}
    />
  );
}
