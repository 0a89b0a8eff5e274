import type { PlainRoute } from '@/core/router/routes';
import { price } from '@/shared/money/money';

/** Sums in fen. */
export interface WithdrawalRules {
  payType: 'bank' | 'nxpay';
  least: number;
  most: number;
  /** What an amount must be a multiple of. */
  step: number;
  /** An amount beside a step is rounded down for the person, who then confirms it. */
  rounds?: boolean;
  /** Of a thousand. */
  fee: number;
  quick: readonly number[];
  /** Whether the account must have a phone number. */
  needsPhone?: boolean;
  tooMuch: string;
  /** On the page that says that it is on its way. */
  promise: string;
  history: PlainRoute;
}

const yuan = (...sums: number[]) => sums.map((sum) => sum * 100);

const bank = {
  payType: 'bank',
  least: 35_000,
  most: 1_000_000,
  fee: 50,
  needsPhone: true,
  history: '/my/cash_list',
} as const;

export const bankRules: WithdrawalRules = {
  ...bank,
  step: 100,
  rounds: true,
  quick: yuan(350, 500, 1000, 2000, 5000, 10_000),
  tooMuch: '申请提现金额不得大于可用余额',
  promise: '我们将尽快安排打款，预计24小时内到您的银行账户中',
};

/** The older page with one form: whatever the account holds, to the fen. */
export const singleRules: WithdrawalRules = {
  ...bank,
  step: 1,
  quick: [],
  tooMuch: '申请提现金额不得大于账户余额',
  promise: '我们将尽快安排打款，预计24小时内到您的提现账户中',
};

export const nxRules: WithdrawalRules = {
  payType: 'nxpay',
  least: 20_000,
  most: 500_000,
  step: 20_000,
  fee: 15,
  quick: yuan(200, 400, 600, 1000, 2000, 5000),
  tooMuch: '申请提现金额不得大于可用余额',
  promise: '我们将尽快处理，预计10分钟内到您的NX钱包中',
  history: '/my/nxpayrecordlistpage',
};

/** What the field begins with: everything that there is, as far as one withdrawal takes it. */
export const firstAmount = ({ least, most }: WithdrawalRules, available: number): number =>
  available < least ? 0 : Math.min(available, most);

/** The largest amount that can be sent. */
export const largestAmount = ({ most, step }: WithdrawalRules, available: number): number =>
  Math.floor(Math.min(available, most) / step) * step;

export const canWithdraw = ({ least, most, step, rounds }: WithdrawalRules, amount: number, available: number) =>
  amount >= least && amount <= most && amount <= available && (rounds || amount % step === 0);

/** "5%" */
export const feeShare = ({ fee }: WithdrawalRules): string => `${fee / 10}%`;

/** The most that goes out at once, in yuan: "1万" or "5000". */
export const mostText = ({ most }: WithdrawalRules): string =>
  most % 1_000_000 === 0 ? `${most / 1_000_000}万` : price(most);

export const feeOf = ({ fee }: WithdrawalRules, amount: number): number => Math.round((amount * fee) / 1000);
