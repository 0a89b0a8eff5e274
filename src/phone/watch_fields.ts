import type { SimulatedPhone } from '@/platform/page/phone';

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

/**
 * Brings the soft keyboard when a text field gets the focus, and takes it away when none has it. Nothing moves
 * while a finger is down, or the tap that it makes would miss its button.
 */
export function watchFields(phone: SimulatedPhone, client: HTMLElement): () => void {
  let pressed = false;
  let wanted: boolean | undefined;

  const settle = () => {
    if (pressed || wanted === undefined) return;
    void (wanted ? phone.showKeyboard() : phone.hideKeyboard());
    wanted = undefined;
  };
  const listeners: Record<string, (event: Event) => void> = {
    focusin: ({ target }) => {
      if (textField(target)) wanted = true;
      settle();
    },
    focusout: () => {
      // A window in the background keeps its focus for later.
      if (!document.hasFocus()) return;
      // Whatever had it: a field may have become read-only meanwhile.
      wanted = false;
      setTimeout(settle);
    },
    pointerdown: () => {
      pressed = true;
    },
    click: ({ target }) => {
      const field = textField(target);
      if (field && field === document.activeElement) wanted = true;
    },
  };
  const released = () => {
    // The click comes after the release.
    setTimeout(() => {
      pressed = false;
      settle();
    });
  };
  for (const [name, listener] of Object.entries(listeners)) client.addEventListener(name, listener);
  window.addEventListener('pointerup', released);
  window.addEventListener('pointercancel', released);
  return () => {
    for (const [name, listener] of Object.entries(listeners)) client.removeEventListener(name, listener);
    window.removeEventListener('pointerup', released);
    window.removeEventListener('pointercancel', released);
  };
}
