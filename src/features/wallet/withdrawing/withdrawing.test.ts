/*
 * Pins down the bank account's text form, the limits and fees of withdrawals, and the opening
 * hours of the NX wallet. The amounts and times are chosen around the edges, where a changed
 * comparison or rounding would show.
 */
import { expect, test } from 'vitest';
import { readBankAccount, withoutMark, writeBankAccount } from './bank_account';
import { bankRules, canWithdraw, feeOf, firstAmount, largestAmount, nxRules } from './withdrawal_rules';
import { WithdrawalTimeUtils } from './withdrawal_time_utils';

test('an account is one text of four parts', () => {
  const account = { card: '6200000000001234', bank: '云帆银行', code: 'YFB', holder: '江小北' };
  expect(writeBankAccount(account)).toBe('6200000000001234|云帆银行|YFB|江小北');
  expect(readBankAccount(writeBankAccount(account))).toEqual(account);
  // Three or five parts are refused as well as none, so a reader can't take a damaged text for an
  // account.
  for (const text of ['', 'a|b|c', 'a|b|c|d|e']) expect(readBankAccount(text)).toBeUndefined();
  expect(withoutMark('江|小|北')).toBe('江小北');
});

test('amounts keep to what there is and to the limits', () => {
  const cases = [
    // rules, available → begins with, everything, can everything be sent
    [bankRules, 34_999, 0, 34_900, false],
    [bankRules, 80_050, 80_050, 80_000, true],
    [bankRules, 1_234_567, 1_000_000, 1_000_000, true],
    [nxRules, 15_000, 0, 0, false],
    [nxRules, 35_050, 35_050, 20_000, true],
    [nxRules, 600_000, 500_000, 500_000, true],
  ] as const;
  for (const [rules, available, first, all, sendable] of cases) {
    // 34999 fen lie one below the bank's least amount: the field begins with 0, while the largest
    // whole-yuan amount is still 34900.
    expect([firstAmount(rules, available), largestAmount(rules, available)]).toEqual([first, all]);
    expect(canWithdraw(rules, all, available)).toBe(sendable);
  }
  // The first amount isn't a multiple of 20000. The second is beside its step too, but bankRules
  // rounds, so the button may be pressed.
  expect(canWithdraw(nxRules, 35_050, 35_050)).toBe(false);
  expect(canWithdraw(bankRules, 50_050, 80_000)).toBe(true);
  expect(canWithdraw(bankRules, 90_000, 80_000)).toBe(false);
  expect([feeOf(bankRules, 100_000), feeOf(nxRules, 40_000)]).toEqual([5000, 600]);
});

test('the NX wallet takes money from ten until two, in the service’s own zone', () => {
  // The fixed offset makes the results independent of the time zone of the machine that runs the
  // test.
  const at = (time: string) => Date.parse(`${time}+08:00`);
  const cases: [string, boolean, string][] = [
    ['2024-03-05T00:00:00', true, '可提现至今日02:00'],
    ['2024-03-05T02:00:40', true, '可提现至今日02:00'],
    ['2024-03-05T02:01:00', false, '今日10:00后可提现'],
    ['2024-03-05T09:59:59', false, '今日10:00后可提现'],
    ['2024-03-05T10:00:00', true, '可提现至2024-03-06 02:00'],
    ['2024-12-31T23:30:00', true, '可提现至2025-01-01 02:00'],
  ];
  for (const [time, isOpen, message] of cases) {
    // The time stands in both arrays so that a failure names its case. Seconds are ignored:
    // 02:00:40 is still minute 120 and open, 02:01:00 is minute 121 and closed.
    expect([time, WithdrawalTimeUtils.isWithinWithdrawalTime(at(time))]).toEqual([time, isOpen]);
    expect(WithdrawalTimeUtils.getNextAvailableTimeMessage(at(time))).toBe(message);
  }
});
