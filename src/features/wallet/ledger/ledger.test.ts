/*
 * Pins down how an entry gets its icon and its side in the totals.
 */
import { expect, test } from 'vitest';
import { IncomeOrder } from '@/domain/models/order';
import { iconOf, ledgerTotals } from './ledger';

// The first three descriptions each fit two rules, so they guard the order of the rules; the last
// two fit none and fall back on `from_id`.
test.each([
  ['充值会员', 3, 'topUp'],
  ['转账提现', 3, 'withdrawal'],
  ['开通VIP', 3, 'membership'],
  ['视频打赏', 2, 'video'],
  ['平台补贴', 2, 'in'],
  ['平台补贴', 1, 'out'],
])('%s (%i) shows as %s', (description, from_id, icon) => {
  expect(iconOf(IncomeOrder.of({ description, from_id }))).toBe(icon);
});

test('sums fen by where an entry comes from, whatever its sign', () => {
  const entries = [
    IncomeOrder.of({ from_id: 2, money: 150 }),
    IncomeOrder.of({ from_id: 2, money: 250 }),
    IncomeOrder.of({ from_id: 3, money: 100 }),
  ];
  expect(ledgerTotals(entries)).toEqual({ income: { count: 2, sum: 400 }, expense: { count: 1, sum: 100 } });
});
