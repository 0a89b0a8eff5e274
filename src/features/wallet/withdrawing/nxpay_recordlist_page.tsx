/*
 * Draws the history of withdrawals to the NX wallet, each row with its amount, its fee and what
 * arrives. The list comes from withdrawalList with the pay type 'nxpay', and MoneyHistory combines
 * it with the totals and the rows made here. States and counts come from withdrawal_states, as on
 * the bank page. A fee is converted from fen only if its text is all digits, and is otherwise
 * shown as '--'.
 */
import { ArrowLeftRight, CircleCheck, Hourglass, ReceiptText, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { CashOrder } from '@/domain/models/order';
import { TotalsCard } from '@/shared/cards/ground_card';
import { yuan } from '@/shared/money/money';
import { MoneyHistory, MoneyRow, OrderNumber, Reason, TimeNote } from '@/shared/money/money_history';
import { withdrawalList } from './cash_list_page';
import styles from './cash_list_page.module.css';
import { isRefused, StateOfWithdrawal, stateOf, sumUp } from './withdrawal_states';

/** In fen, though it comes as a text. */
const feeText = ({ service_fee }: CashOrder): string =>
  /^\d+$/.test(service_fee) ? `¥${yuan(Number(service_fee))}` : '--';

/**
 * An order with status 4 adds to the sum and to the record count, but to neither of the two state
 * counts, so these need not add up to the number of records.
 */
function totals(orders: readonly CashOrder[], loaded: string) {
  const { money, done, underWay } = sumUp(orders);
  return (
    <TotalsCard
      ground="--money-nx"
      icon={ArrowLeftRight}
      label={`累计提现金额${loaded}`}
      value={`¥${yuan(money)}`}
      totals={[
        { icon: ReceiptText, label: `总记录${loaded}`, value: orders.length },
        { icon: CircleCheck, label: '已成功', value: done },
        { icon: Hourglass, label: '处理中', value: underWay },
      ]}
    />
  );
}

/**
 * Status 4 gets a wording of its own here, while its icon and colour still come from the common
 * table. For the other statuses the text is undefined, and the chip falls back to the table's
 * text.
 */
function row(order: CashOrder) {
  const { icon, hue } = stateOf(order);
  return (
    <MoneyRow
      icon={icon}
      hue={hue}
      title="NX钱包提现"
      note={<TimeNote time={order.create_time} />}
      side={<StateOfWithdrawal order={order} text={order.status === 4 ? '回调异常' : undefined} />}
    >
      <div className={styles.sums}>
        <p>
          提现金额<b>¥{yuan(order.price)}</b>
        </p>
        <p>
          手续费<b className={styles.fee}>{feeText(order)}</b>
        </p>
        <p>
          实际到账<b className={styles.received}>¥{yuan(order.actual_amount)}</b>
        </p>
      </div>
      <OrderNumber number={String(order.id)} />
      {isRefused(order) && order.description && <Reason icon={TriangleAlert}>失败原因: {order.description}</Reason>}
    </MoneyRow>
  );
}

/** What went out to the NX wallet, with its fees. */
export function NxpayRecordlistPage() {
  // Made on the first render and kept, so that loaded orders survive a redraw.
  const [list] = useState(() => withdrawalList('nxpay'));
  return (
    <MoneyHistory
      title="NX币提现记录"
      list={list}
      totals={totals}
      row={row}
      estimate={184}
      empty={{
        title: '暂无提现记录',
        text: '您还没有发起过NX币提现申请',
        action: { text: '去提现', run: () => void navigator.push('/my/newcashpage') },
      }}
    />
  );
}
