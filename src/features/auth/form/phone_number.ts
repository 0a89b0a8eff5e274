/** What was typed or pasted, as the eleven digits of a mainland number. */
export const phoneDigits = (text: string): string =>
  text
    .replace(/\D/g, '')
    .replace(/^(?:00)?86(?=1[3-9]\d{9}$)/, '')
    .slice(0, 11);

/** "13800002468" → "138 0000 2468", also while it is being typed. */
export const spacedPhone = (digits: string): string =>
  [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter((part) => part !== '').join(' ');

/** "13800002468" → "138****2468" */
export const maskedPhone = (digits: string): string => digits.replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2');

interface PhoneEdit {
  digits: string;
  /** Where the caret stands in the spaced text. */
  caret: number;
}

/** Follows an edit of the spaced text, so that nobody has to care about the spaces. */
export function editPhone(before: string, text: string, caret: number): PhoneEdit {
  let at = phoneDigits(text.slice(0, caret)).length;
  let digits = phoneDigits(text);
  // Only a space was deleted: the digit before it was meant.
  if (digits === before && text.length === spacedPhone(before).length - 1 && at > 0) {
    digits = digits.slice(0, at - 1) + digits.slice(at);
    at -= 1;
  }
  return { digits, caret: spacedPhone(digits.slice(0, at)).length };
}

/** The code in what was typed or pasted, which may be the whole message. */
export const codeDigits = (text: string): string =>
  /(?<!\d)\d{4}(?!\d)/.exec(text)?.[0] ?? text.replace(/\D/g, '').slice(0, 4);
