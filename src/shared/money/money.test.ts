/*
 * Checks the conversions between whole fen and texts in yuan, and the filter for edits of an
 * amount field. The cases are tables of input and expected result, and the input is compared along
 * with the result so that a failure names its case.
 */
import { expect, it } from 'vitest';
import { editedAmount, fenOf, price, yuan } from './money';

it('writes fen as yuan', () => {
  expect([0, 1, 100, 12345, 123456, -500, -5].map(yuan)).toEqual([
    '0.00',
    '0.01',
    '1.00',
    '123.45',
    '1234.56',
    '-5.00',
    '-0.05',
  ]);
  expect([39900, 2990, 5].map(price)).toEqual(['399', '29.90', '0.05']);
});

it('reads yuan without rounding up', () => {
  // "1.15" has to give 115, where 1.15 * 100 in binary fractions is slightly less.
  const cases: [unknown, number | undefined][] = [
    ['100', 10000],
    ['100.50', 10050],
    ['1.15', 115],
    ['12.345', 1234],
    ['0.005', 0],
    ['.5', 50],
    ['12.', 1200],
    [12.3, 1230],
    ['', undefined],
    ['.', undefined],
    ['1.2.3', undefined],
    ['1e3', undefined],
    ['0x10', undefined],
    ['-5', undefined],
    [undefined, undefined],
  ];
  for (const [text, fen] of cases) expect([text, fenOf(text)]).toEqual([text, fen]);
});

it('keeps an amount field to sums of money', () => {
  // Undefined means the edit is refused, while '' is kept, so that the field can be emptied.
  const cases: [string, string | undefined][] = [
    ['350.55', '350.55'],
    ['350.555', undefined],
    ['12.3456', undefined],
    ['.', '0.'],
    ['.5', '.5'],
    ['', ''],
    ['1.2.', undefined],
    ['1e3', undefined],
  ];
  for (const [text, kept] of cases) expect([text, editedAmount(text)]).toEqual([text, kept]);
  // Without decimals even the point is refused.
  expect([editedAmount('12', 0), editedAmount('1.', 0)]).toEqual(['12', undefined]);
});
