/*
 * These tables check the reading, spacing and masking of phone numbers and the two edit functions
 * behind the phone and code fields. The edit cases build an edit from the old text, the new text
 * and the caret, settle it, and compare what the field would then hold.
 */
import { expect, it } from 'vitest';
import { editBetween, settle, textOf } from '@/kit/forms/edit';
import { editCode, editPhone, maskedPhone, phoneDigits, spacedPhone } from './phone_number';

// The country prefix goes only when a whole mainland number follows it, so a lone 8613 stays as
// typed.
it.each([
  ['138 0000 2468', '13800002468'],
  ['+86 138-0000-2468', '13800002468'],
  ['008613800002468', '13800002468'],
  ['8613', '8613'],
  ['138000024689999', '13800002468'],
])('reads %s as %s', (text, digits) => expect(phoneDigits(text)).toBe(digits));

// Columns are old text, new text, caret after the change, then expected text and caret. Deleting
// the first space leaves 138 before the caret and unchanged digits, so the 8 goes as well: 130
// 0002 468, caret 2.
it.each([
  ['typing on', '138', '1380', 4, '138 0', 5],
  ['a digit in the middle of a whole number is one too many', '138 0000 2468', '1938 0000 2468', 2, '138 0000 2468', 1],
  ['deleting a digit', '138 0000 2468', '138 0000 246', 12, '138 0000 246', 12],
  ['deleting a space takes the digit before it', '138 0000 2468', '1380000 2468', 3, '130 0002 468', 2],
  ['pasting the same number over it', '138 0000 2468', '13800002468', 11, '138 0000 2468', 13],
  ['emptying', '138', '', 0, '', 0],
])('%s', (_, old, now, caret, text, then) => {
  const edit = settle(old, editBetween(old, now, caret), { take: editPhone });
  expect([textOf(edit), edit.before.length + edit.put.length]).toEqual([text, then]);
});

it.each([
  ['', '【云帆】验证码 7342，10分钟内有效', '7342'],
  ['73', '73【云帆】验证码 7342，10分钟内有效', '7342'],
  ['', '7 3 4 2 1', '7342'],
  ['7342', '73142', '7342'],
])('after %j the code in %j is %s', (old, now, code) => {
  // Caret 3 in 73142 marks the 1 as the digit just typed; a fifth digit is dropped and 7342 stays.
  const caret = old === '7342' ? 3 : now.length;
  expect(textOf(settle(old, editBetween(old, now, caret), { take: editCode, longest: 4 }))).toBe(code);
});

it('is written as people read it', () => {
  expect([spacedPhone('1380000'), maskedPhone('13800002468')]).toEqual(['138 0000', '138****2468']);
});
