import type { FocusEvent } from 'react';
import { withFrame } from '@/core/services/monitoring/drawn_frames';

/**
 * Called with each edit, before it is taken over: where a character is refused or changed, the engine throws the caret
 * to the end, and what is typed next would stand there.
 */
export function keepCaret(field: HTMLInputElement): void {
  const { value: typed, selectionStart } = field;
  let behind = typed.slice(selectionStart ?? typed.length).replace(/\s/g, '').length;
  queueMicrotask(() => {
    const { value, selectionStart: now } = field;
    // Whoever groups its text has placed it already.
    if (value === typed || now !== value.length) return;
    let place = value.length;
    while (behind > 0 && place > 0) if (/\S/.test(value[--place]!)) behind--;
    field.setSelectionRange(place, place);
  });
}

/** What is typed takes the place of what the field holds. */
export const selectAll = ({ target }: FocusEvent<HTMLInputElement>): void =>
  // The touch that gave the focus still places the caret.
  void withFrame(() => target.select());
