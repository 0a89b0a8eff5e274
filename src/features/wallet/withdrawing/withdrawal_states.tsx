/*
 * Translates the numeric status of a withdrawal into its text, icon, colours and the group it
 * counts in. Everything passes through stateOf, so rows, chips and totals agree about an order. A
 * status without an entry gets the unknown look and belongs to no group.
 */
import {
  CircleCheck,
  CircleQuestionMark,
  CircleX,
  CreditCard,
  Hourglass,
  type LucideIcon,
  RefreshCw,
  TriangleAlert,
} from 'lucide-react';
import type { CashOrder } from '@/domain/models/order';
import { StateChip, type StateLook } from '@/kit/widgets/marks';

interface WithdrawalState {
  text: string;
  icon: LucideIcon;
  look: StateLook;
  hue: `--${string}`;
  /** What it counts as. */
  is?: 'underWay' | 'refused' | 'done';
}

/**
 * The position is the status number: 0 is '待审核' and 5 is '已完成'. Inserting or moving an entry would
 * change the meaning of the ones behind it.
 */
const states: readonly WithdrawalState[] = [
  { text: '待审核', icon: Hourglass, look: 'wait', hue: '--wait', is: 'underWay' },
  { text: '待支付', icon: CreditCard, look: 'calm', hue: '--calm', is: 'underWay' },
  { text: '已拒绝', icon: CircleX, look: 'bad', hue: '--brand-text', is: 'refused' },
  { text: '处理中', icon: RefreshCw, look: 'play', hue: '--play', is: 'underWay' },
  { text: '异常', icon: TriangleAlert, look: 'wait', hue: '--wait' },
  { text: '已完成', icon: CircleCheck, look: 'good', hue: '--good', is: 'done' },
];
const unknown: WithdrawalState = { text: '未知', icon: CircleQuestionMark, look: 'off', hue: '--text-faint' };

export const stateOf = ({ status }: CashOrder): WithdrawalState => states[status] ?? unknown;

export const isRefused = (order: CashOrder): boolean => stateOf(order).is === 'refused';

/**
 * Statuses 0, 1 and 3 count as under way. Orders with statuses 0, 3, 4 and 5 give two under way
 * and one done.
 */
const count = (orders: readonly CashOrder[], is: WithdrawalState['is']) =>
  orders.filter((order) => stateOf(order).is === is).length;

/** What a list of withdrawals comes to. */
export const sumUp = (orders: readonly CashOrder[]) => ({
  money: orders.reduce((sum, { price }) => sum + price, 0),
  done: count(orders, 'done'),
  underWay: count(orders, 'underWay'),
});

/**
 * A given text replaces only the words; look and icon still follow the status.
 */
export const StateOfWithdrawal = ({ order, text }: { order: CashOrder; text?: string }) => {
  const state = stateOf(order);
  return (
    <StateChip look={state.look} icon={state.icon}>
      {text ?? state.text}
    </StateChip>
  );
};
