import type { ClipboardEvent, RefObject } from 'react';
import { cutEmojiText, type EmojiWriting } from './emoji_codes';
import { cursorIn, fill, hasBareCode, hasBlocks, htmlOf, putCursor, textIn, textOf } from './emoji_field';

interface EmojiEditorOptions {
  onChange: (text: string) => void;
  maxLength: number;
  multiline: boolean;
  writing?: EmojiWriting;
}

/** What a person does to the text of an editable element in which emoji are pictures. */
export class EmojiEditor {
  private text: string | undefined;
  /** Where it was last, also after the field has lost it. */
  private cursor: { start: number; end: number } | undefined;

  constructor(
    private readonly field: RefObject<HTMLElement | null>,
    public options: EmojiEditorOptions,
  ) {}

  private get element(): HTMLElement {
    return this.field.current!;
  }

  private get hasFocus(): boolean {
    return document.activeElement === this.element;
  }

  /** Takes over a text that came from elsewhere. */
  show(text: string): void {
    if (text === this.text) return;
    this.text = text;
    fill(this.element, text, this.options.writing);
    this.element.dataset.empty = String(text === '');
    if (this.hasFocus) putCursor(this.element, text.length);
  }

  /** Takes over what the person did; never while an input method is composing. */
  readonly read = (): void => {
    const { element } = this;
    const { maxLength, onChange, writing } = this.options;
    let next = textIn(element);
    const at = cursorIn(element)?.end ?? next.length;
    if (next.length > maxLength) {
      next = cutEmojiText(next, maxLength, writing);
      this.write(next, Math.min(at, next.length));
    } else if (hasBareCode(element, writing) || hasBlocks(element)) this.write(next, at);
    element.dataset.empty = String(next === '');
    if (next === this.text) return;
    this.text = next;
    onChange(next);
  };

  readonly remember = (): void => {
    this.cursor = cursorIn(this.element) ?? this.cursor;
  };

  /** Puts a text at the cursor or over the selection; at the end where there never was a cursor. */
  insert(added: string): void {
    const now = this.text!;
    const here = this.hasFocus ? cursorIn(this.element) : undefined;
    const { start, end } = here ?? this.cursor ?? { start: now.length, end: now.length };
    if (now.length - (end - start) + added.length > this.options.maxLength) return;
    if (here) {
      // Only the engine's own command can be undone.
      document.execCommand('insertHTML', false, htmlOf(added, this.options.writing));
      return;
    }
    this.write(now.slice(0, start) + added + now.slice(end), start + added.length);
    this.read();
  }

  breakLine(): void {
    if (this.text!.length < this.options.maxLength) document.execCommand('insertLineBreak');
  }

  /** With the cursor where it was last. */
  focus(): void {
    if (this.hasFocus) return;
    this.element.focus({ preventScroll: true });
    putCursor(this.element, this.cursor?.end ?? this.text!.length);
  }

  readonly copy = (event: ClipboardEvent): void => {
    const range = document.getSelection()?.getRangeAt(0);
    if (!range) return;
    event.preventDefault();
    event.clipboardData.setData('text/plain', textOf(range.cloneContents()));
    if (event.type === 'cut') document.execCommand('delete');
  };

  readonly paste = (event: ClipboardEvent): void => {
    event.preventDefault();
    const { maxLength, multiline, writing } = this.options;
    const pasted = event.clipboardData.getData('text/plain').replaceAll('\r\n', '\n');
    const room = maxLength - this.text!.length + (document.getSelection()?.toString().length ?? 0);
    this.insert(cutEmojiText(multiline ? pasted : pasted.replaceAll('\n', ' '), Math.max(0, room), writing));
  };

  /** Replaces the content, where the engine's own editing does not do. */
  private write(text: string, at: number): void {
    fill(this.element, text, this.options.writing);
    this.cursor = { start: at, end: at };
    if (this.hasFocus) putCursor(this.element, at);
  }
}
