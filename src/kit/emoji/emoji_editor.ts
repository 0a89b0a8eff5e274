import type { ClipboardEvent, RefObject, SyntheticEvent } from 'react';
import type { Limits } from '../forms/edit';
import { type Paper, Writing } from '../forms/writing';
import { charactersWithEmoji, type EmojiWriting } from './emoji_codes';
import { cursorIn, fill, hasBareCode, hasBlocks, htmlOf, putCursor, textIn, textOf } from './emoji_field';

interface EmojiEditorOptions extends Limits {
  onChange: (text: string) => void;
  multiline: boolean;
  writing?: EmojiWriting;
}

/** What a person does to the text of an editable element in which emoji are pictures. */
export class EmojiEditor implements Paper {
  private readonly writing: Writing;
  /** Where it was last, also after the field has lost it. */
  private cursor: { start: number; end: number } | undefined;

  constructor(
    private readonly field: RefObject<HTMLElement | null>,
    private options: EmojiEditorOptions,
  ) {
    this.writing = new Writing(this, options, options.onChange);
  }

  get element(): HTMLElement {
    return this.field.current!;
  }

  private get hasFocus(): boolean {
    return document.activeElement === this.element;
  }

  follow(options: EmojiEditorOptions, text: string): void {
    this.options = options;
    this.writing.limits = options;
    this.writing.onChange = options.onChange;
    this.writing.show(text);
    this.tellEmpty();
  }

  /** Takes over what the person did. */
  readonly read = (event: SyntheticEvent): void => {
    this.writing.read(event);
    this.tellEmpty();
    if ((event.nativeEvent as InputEvent).isComposing) return;
    const { element } = this;
    if (hasBareCode(element, this.options.writing) || hasBlocks(element)) this.write(this.text(), this.caret());
  };

  /** The hint gives way to the first letter, also to one that is only being composed. */
  private tellEmpty(): void {
    this.element.dataset.empty = String(this.text() === '');
  }

  readonly text = (): string => textIn(this.element);
  readonly caret = (): number => cursorIn(this.element)?.end ?? this.text().length;
  readonly select = (start: number, end: number): void => putCursor(this.element, start, end);
  readonly parts = (text: string): string[] => charactersWithEmoji(text, this.options.writing);

  readonly remember = (): void => {
    this.cursor = cursorIn(this.element) ?? this.cursor;
  };

  /** Puts a text at the cursor or over the selection; at the end where there never was a cursor. */
  put(added: string): void {
    if (this.hasFocus && cursorIn(this.element)) {
      this.insert(added);
      return;
    }
    const now = this.text();
    const { start, end } = this.cursor ?? { start: now.length, end: now.length };
    this.writing.put({ before: now.slice(0, start), put: added, after: now.slice(end) });
    this.tellEmpty();
  }

  insert(text: string): void {
    if (text === '') document.execCommand('delete');
    else document.execCommand('insertHTML', false, htmlOf(text, this.options.writing));
  }

  /** With the cursor where it was last. */
  focus(): void {
    if (this.hasFocus) return;
    this.element.focus({ preventScroll: true });
    putCursor(this.element, this.cursor?.end ?? this.text().length);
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
    const pasted = event.clipboardData.getData('text/plain').replaceAll('\r\n', '\n');
    this.insert(this.options.multiline ? pasted : pasted.replaceAll('\n', ' '));
  };

  write(text: string, at = text.length): void {
    fill(this.element, text, this.options.writing);
    this.cursor = { start: at, end: at };
    if (this.hasFocus) putCursor(this.element, at);
  }
}
