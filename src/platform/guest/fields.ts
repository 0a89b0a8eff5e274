import type { Keys } from './messages';

const withoutText = new Set([
  'button',
  'checkbox',
  'color',
  'file',
  'hidden',
  'image',
  'radio',
  'range',
  'reset',
  'submit',
]);

/** The element when typing into it makes sense and it wants the system's keyboard. */
export function textField(target: EventTarget | null): HTMLElement | undefined {
  if (!(target instanceof HTMLElement) || target.inputMode === 'none') return undefined;
  if (target instanceof HTMLInputElement)
    return withoutText.has(target.type) || target.readOnly || target.disabled ? undefined : target;
  if (target instanceof HTMLTextAreaElement) return target.readOnly || target.disabled ? undefined : target;
  return target.isContentEditable ? target : undefined;
}

export function keysOf(field: HTMLElement): Keys {
  const wish = field.inputMode || (field as HTMLInputElement).type;
  if (wish === 'decimal' || wish === 'number') return 'decimal';
  if (wish === 'numeric' || wish === 'tel') return 'digits';
  return field.autocapitalize === 'characters' ? 'capitals' : 'letters';
}

/** A key of the phone's keyboard: "Backspace", "Enter", or the text that it writes. */
export function pressKey(key: string): void {
  if (key === 'Backspace') document.execCommand('delete');
  else if (key !== 'Enter') document.execCommand('insertText', false, key);
  else {
    const field = document.activeElement;
    const init = { key, code: key, keyCode: 13, bubbles: true, cancelable: true };
    if (!field?.dispatchEvent(new KeyboardEvent('keydown', init))) return;
    if (field instanceof HTMLInputElement) field.form?.requestSubmit();
    else document.execCommand('insertLineBreak');
  }
}

/**
 * Tells each time that something else has the focus, or that the field which has it was touched again. Nothing may move
 * under a finger before its click has arrived, so it is told after that.
 */
export function watchFocus(tell: () => void): () => void {
  const over = new AbortController();
  let isPressed = false;
  let isNew = false;

  const settle = () => {
    if (isPressed || !isNew) return;
    isNew = false;
    tell();
  };
  const press = () => {
    isPressed = true;
  };
  const release = () => {
    setTimeout(() => {
      isPressed = false;
      settle();
    });
  };
  const change = () => {
    isNew = true;
    setTimeout(settle);
  };
  // A touch moves the focus only after its release, with the mouse events that are made of it.
  const listeners: Record<string, (event: Event) => void> = {
    pointerdown: press,
    mousedown: press,
    pointerup: release,
    pointercancel: release,
    mouseup: release,
    focus: change,
    focusin: change,
    focusout: change,
    click: ({ target }) => {
      const { activeElement } = document;
      if (textField(activeElement) && activeElement!.contains(target as Node)) change();
    },
  };
  for (const [name, listener] of Object.entries(listeners))
    window.addEventListener(name, listener, { capture: true, signal: over.signal });
  return () => over.abort();
}

/** Tells each time which field wants the keyboard now; undefined when none does. */
export const watchFields = (tell: (field: HTMLElement | undefined) => void): (() => void) =>
  watchFocus(() => {
    // A window in the background keeps its focus for later, and a page inside of this one speaks for itself.
    if (!document.hasFocus() || document.activeElement instanceof HTMLIFrameElement) return;
    tell(textField(document.activeElement));
  });
