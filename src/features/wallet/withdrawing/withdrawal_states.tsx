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
}

const states: readonly WithdrawalState[] = [
  { text: '待审核', icon: Hourglass, look: 'wait', hue: '--wait' },
  { text: '待支付', icon: CreditCard, look: 'calm', hue: '--calm' },
  { text: '已拒绝', icon: CircleX, look: 'bad', hue: '--brand-text' },
  { text: '处理中', icon: RefreshCw, look: 'play', hue: '--play' },
  { text: '异常', icon: TriangleAlert, look: 'wait', hue: '--wait' },
  { text: '已完成', icon: CircleCheck, look: 'good', hue: '--good' },
];
const unknown: WithdrawalState = { text: '未知', icon: CircleQuestionMark, look: 'off', hue: '--text-faint' };

export const stateOf = ({ status }: CashOrder): WithdrawalState => states[status] ?? unknown;

export const isRefused = ({ status }: CashOrder): boolean => status === 2;

/** What a list of withdrawals comes to. */
export const sumUp = (orders: readonly CashOrder[]) => ({
  money: orders.reduce((sum, { price }) => sum + price, 0),
  done: orders.filter(({ status }) => status === 5).length,
  underWay: orders.filter(({ status }) => [0, 1, 3].includes(status)).length,
});

export const StateOfWithdrawal = ({ order, text }: { order: CashOrder; text?: string }) => {
  const state = stateOf(order);
  return (
    <StateChip look={state.look} icon={state.icon}>
      {text ?? state.text}
    </StateChip>
  );
};
