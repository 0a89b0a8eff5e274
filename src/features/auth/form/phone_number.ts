import type { Edit } from '@/kit/forms/edit';

export const digitsOf = (text: string): string => text.replace(/\D/g, '');

/** What was typed or pasted, as the eleven digits of a mainland number. */
export const phoneDigits = (text: string): string =>
  digitsOf(text)
    .replace(/^(?:00)?86(?=1[3-9]\d{9}$)/, '')
    .slice(0, 11);

/** "13800002468" → "138 0000 2468", also while it is being typed. */
export const spacedPhone = (digits: string): string =>
  [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter((part) => part !== '').join(' ');

/** "13800002468" → "138****2468" */
export const maskedPhone = (digits: string): string => digits.replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2');

/** Follows an edit of the spaced text, so that nobody has to care about the spaces. */
export function editPhone({ before, put, after }: Edit, old: string): Edit {
  const [start, end] = [digitsOf(before), digitsOf(after)];
  const added = phoneDigits(put).slice(0, Math.max(0, 11 - start.length - end.length));
  // Only a space was deleted: the digit before it was meant.
  const kept = put === '' && start + end === digitsOf(old) && before + after !== old ? start.slice(0, -1) : start;
  const caret = spacedPhone(kept + added).length;
  const text = spacedPhone(kept + added + end);
  return { before: text.slice(0, caret), put: '', after: text.slice(caret) };
}

/** A code may come with the whole message around it, and then takes the place of what was typed. */
export function editCode({ before, put, after }: Edit): Edit {
  const whole = /(?<!\d)\d{4}(?!\d)/.exec(put)?.[0];
  return whole ? { before: whole, put: '', after: '' } : { before, put: digitsOf(put), after };
}
