import { expect, it } from 'vitest';
import { codeDigits, editPhone, maskedPhone, phoneDigits, spacedPhone } from './phone_number';

it.each([
  ['138 0000 2468', '13800002468'],
  ['+86 138-0000-2468', '13800002468'],
  ['008613800002468', '13800002468'],
  ['8613', '8613'],
  ['138000024689999', '13800002468'],
])('reads %s as %s', (text, digits) => expect(phoneDigits(text)).toBe(digits));

it.each([
  ['typing on', '138', '1380', 4, { digits: '1380', caret: 5 }],
  ['a digit in the middle', '13800002468', '1938 0000 2468', 2, { digits: '19380000246', caret: 2 }],
  ['deleting a digit', '13800002468', '138 0000 246', 12, { digits: '1380000246', caret: 12 }],
  ['deleting a space takes the digit before it', '13800002468', '1380000 2468', 3, { digits: '1300002468', caret: 2 }],
  ['pasting the same number over it', '13800002468', '13800002468', 11, { digits: '13800002468', caret: 13 }],
  ['emptying', '138', '', 0, { digits: '', caret: 0 }],
])('%s', (_, before, text, caret, edit) => expect(editPhone(before, text, caret)).toEqual(edit));

it('finds the code in a whole message', () => {
  expect(codeDigits('【云帆】验证码 7342，10分钟内有效')).toBe('7342');
  expect(codeDigits('7 3 4 2 1')).toBe('7342');
  expect([spacedPhone('1380000'), maskedPhone('13800002468')]).toEqual(['138 0000', '138****2468']);
});
