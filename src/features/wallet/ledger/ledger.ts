/*
 * Sorts ledger entries for display: an icon by the words of the description, and a side, income or
 * expense, by `isIncome`.
 */
import { type IncomeOrder, isIncome } from '@/domain/models/order';

export type LedgerIcon =
  'topUp' | 'withdrawal' | 'membership' | 'video' | 'game' | 'transfer' | 'promotion' | 'reward' | 'in' | 'out';

/** The first rule whose words the description holds decides. */
const rules: readonly [LedgerIcon, RegExp][] = [
  ['topUp', /充值|recharge/i],
  ['withdrawal', /提现|withdraw/i],
  ['membership', /会员|vip/i],
  ['video', /视频|video/i],
  ['game', /游戏|game/i],
  ['transfer', /转|transfer/i],
  ['promotion', /推广|promote/i],
  ['reward', /打赏|reward/i],
];

/**
 * Order matters: 转账提现 fits both withdrawal and transfer, and withdrawal stands first. A
 * description that fits no rule gets the plain arrow for its direction.
 */
export const iconOf = (entry: IncomeOrder): LedgerIcon =>
  rules.find(([, words]) => words.test(entry.description))?.[0] ?? (isIncome(entry) ? 'in' : 'out');

export function ledgerTotals(entries: readonly IncomeOrder[]) {
  const totals = { income: { count: 0, sum: 0 }, expense: { count: 0, sum: 0 } };
  for (const entry of entries) {
    const side = isIncome(entry) ? totals.income : totals.expense;
    side.count++;
    // Added as it stands, in fen; the side was settled above.
    side.sum += entry.money;
  }
  return totals;
}
