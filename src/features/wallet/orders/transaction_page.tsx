/*
 * Lists the person's orders page by page, with a card of totals. The paged list fetches and keys
 * the orders, and the money history draws them through the two functions handed to it, one for the
 * totals and one for a row. A row gets its chip from the order's state at the moment of drawing,
 * while its icon and hue depend on what was ordered and whether it was paid.
 */
import {
  CircleCheck,
  CirclePlay,
  CircleX,
  Hourglass,
  IdCard,
  type LucideIcon,
  ReceiptText,
  ShoppingBag,
} from 'lucide-react';
import { useState } from 'react';
import { OrderAPI } from '@/core/services/api/api_order';
import { UserSessionService } from '@/core/services/user_session_service';
import { Order } from '@/domain/models/order';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { StateChip, type StateLook } from '@/kit/widgets/marks';
import { phone } from '@/platform/phone';
import { TotalsCard } from '@/shared/cards/ground_card';
import { yuan } from '@/shared/money/money';
import { MoneyHistory, MoneyRow, OrderNumber, TimeNote } from '@/shared/money/money_history';
import { type OrderState, orderState } from './order_state';

/**
 * Keyed by the state type, so a new state without an entry here doesn't compile. The row takes the
 * three parts by position.
 */
const states: Record<OrderState, [text: string, icon: LucideIcon, look: StateLook]> = {
  paid: ['已完成', CircleCheck, 'good'],
  open: ['处理中', Hourglass, 'bad'],
  lapsed: ['已失效', CircleX, 'off'],
};

/**
 * Hue, icon, title and the count of membership orders all rest on this one test.
 */
const isVip = ({ price_plan }: Order) => price_plan > 0;

/**
 * Membership goes first, so its hue is the same whether paid or not; only the chip tells these
 * apart.
 */
function hueOf(order: Order) {
  if (isVip(order)) return '--wait';
  return order.pay_time > 0 ? '--good' : '--calm';
}

/**
 * An order carries no kind of its own here, so the wording of its description picks the icon.
 */
function iconOf(order: Order) {
  if (isVip(order)) return IdCard;
  return order.description.includes('视频') ? CirclePlay : ShoppingBag;
}

/**
 * Money is summed over paid orders only, while the total count takes in all the given ones: a paid
 * order of 10000 fen and an open one of 5000 give ¥100 spent, two orders and one completed.
 */
function totals(orders: readonly Order[], loaded: string) {
  const paid = orders.filter(({ pay_time }) => pay_time > 0);
  return (
    <TotalsCard
      ground="--money-orders"
      icon={ReceiptText}
      label={`累计消费${loaded}`}
      value={`¥${yuan(paid.reduce((sum, { price }) => sum + price, 0))}`}
      totals={[
        { icon: ShoppingBag, label: `总订单${loaded}`, value: orders.length },
        { icon: CircleCheck, label: '已完成', value: paid.length },
        { icon: IdCard, label: '会员订单', value: orders.filter(isVip).length },
      ]}
    />
  );
}

function row(order: Order) {
  // Only whole minutes count: an unpaid order made 30 minutes and 59 seconds ago is still open,
  // and at 31 minutes it has lapsed.
  const [text, icon, look] = states[orderState(order, phone.now())];
  const side = (
    <>
      <b>¥{yuan(order.price)}</b>
      <StateChip look={look} icon={icon}>
        {text}
      </StateChip>
    </>
  );
  return (
    <MoneyRow
      icon={iconOf(order)}
      hue={hueOf(order)}
      title={isVip(order) ? '开通会员' : order.description}
      note={<TimeNote time={order.create_time} />}
      side={side}
    >
      {order.order_number && <OrderNumber wholeCard number={order.order_number} />}
    </MoneyRow>
  );
}

/** What the person ordered and paid, the newest first. */
export function TransactionPage() {
  const [list] = useState(
    () =>
      new PagedList<Order>({
        // The first page is asked for without a cursor, which then counts as 0.
        load: async (cursor = 0) =>
          answerPage(await OrderAPI.getList(cursor), 'orders', Order.fromJson, '明细加载失败'),
        key: ({ id }) => id,
        shows: ['orders', 'money'],
      }),
  );
  return (
    <MoneyHistory
      title="订单明细"
      list={list}
      totals={totals}
      row={row}
      empty={{ title: '暂无订单记录', text: '您还没有任何订单' }}
      onPull={() => void UserSessionService.refreshUserInfo()}
      estimate={110}
    />
  );
}
