/*
 * Draws the history of bank withdrawals and builds the paged list that the NX history uses too.
 * The page creates one list and hands it to MoneyHistory with two functions, one for the totals
 * card and one for a row. Both read an order's state through withdrawal_states, so colour and
 * counts follow the same table.
 */
import { CircleCheck, Hourglass, Info, ReceiptText, Wallet } from 'lucide-react';
import { useState } from 'react';
import { UserAPI } from '@/core/services/api/api_user';
import { CashOrder } from '@/domain/models/order';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { TotalsCard } from '@/shared/cards/ground_card';
import { yuan } from '@/shared/money/money';
import { MoneyHistory, MoneyRow, Reason, TimeNote } from '@/shared/money/money_history';
import styles from './cash_list_page.module.css';
import { isRefused, StateOfWithdrawal, stateOf, sumUp } from './withdrawal_states';

export const withdrawalList = (payType: 'bank' | 'nxpay'): PagedList<CashOrder> =>
  new PagedList<CashOrder>({
    load: async (cursor = 0) =>
      answerPage(await UserAPI.getWithdrawalList(cursor, payType), 'orders', CashOrder.fromJson, '明细加载失败'),
    key: ({ id }) => id,
    shows: ['money'],
  });

/**
 * Computed from the orders handed in, not from a sum sent by the service.
 */
function totals(orders: readonly CashOrder[], loaded: string) {
  const { money, done, underWay } = sumUp(orders);
  return (
    <TotalsCard
      ground="--money-out"
      icon={Wallet}
      label={`累计提现${loaded}`}
      value={`¥${yuan(money)}`}
      totals={[
        { icon: ReceiptText, label: `总记录${loaded}`, value: orders.length },
        { icon: CircleCheck, label: '成功', value: done },
        { icon: Hourglass, label: '处理中', value: underWay },
      ]}
    />
  );
}

/**
 * The reason appears only when the order is refused and has a description as well.
 */
const row = (order: CashOrder) => (
  <MoneyRow
    icon={Wallet}
    hue={stateOf(order).hue}
    title="申请提现"
    note={`单号: ${order.id}`}
    side={<b className={styles.sum}>¥{yuan(order.price)}</b>}
  >
    <p className={styles.foot}>
      <TimeNote time={order.create_time} />
      <StateOfWithdrawal order={order} />
    </p>
    {isRefused(order) && order.description && <Reason icon={Info}>{order.description}</Reason>}
  </MoneyRow>
);

/** What went out to the bank card. */
export function CashListPage() {
  // The initializer runs once per mounted page; a list made in the render itself would lose its
  // loaded orders each time.
  const [list] = useState(() => withdrawalList('bank'));
  return (
    <MoneyHistory
      title="提现记录"
      list={list}
      totals={totals}
      row={row}
      empty={{ title: '暂无提现记录', text: '您还没有发起过提现申请' }}
    />
  );
}
