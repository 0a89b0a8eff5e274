import { textField } from '@/platform/guest/fields';

/** For a finger that drags a list: it has done with writing, unless it moves in the field itself. */
export function putKeyboardAway({ target }: { target: EventTarget }): void {
  const field = textField(document.activeElement);
  if (field && !field.contains(target as Node)) field.blur();
}
