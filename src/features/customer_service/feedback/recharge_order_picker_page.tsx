/*
 * Lists the person's top-ups page by page and lets them mark several. The marks live in a small
 * store shared by the page and its cards: a card toggles its order there, and the footer counts
 * them and closes the page with the result. The store starts with the orders already linked, and
 * nothing reaches the form before the confirm button is pressed.
 */
import { Circle, CircleCheck, Wallet } from 'lucide-react';
import { useCallback, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { TicketRepository, ticketErrorText } from '@/data/repositories/ticket_repository';
import type { TicketRechargeOrder } from '@/domain/models/ticket';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { NameLine, Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { phone } from '@/platform/phone';
import { yuan } from '@/shared/money/money';
import { CardButton, WhiteGround } from '../white_ground';
import styles from './recharge_order_picker_page.module.css';

type Chosen = Store<{ orders: readonly TicketRechargeOrder[] }>;

/** Chooses the top-ups that a question is about; closes with them, or with nothing when the person leaves. */
export function RechargeOrderPickerPage({ linked }: { linked: readonly TicketRechargeOrder[] }) {
  const entry = useEntry();
  // Created through the state initialiser, so one list, with its loaded pages and cursor, lasts as
  // long as the page does.
  const [list] = useState(
    () =>
      new PagedList<TicketRechargeOrder>({
        // The first call comes without a cursor and starts from 0; later ones continue from the
        // lastId of the page before.
        async load(cursor = 0) {
          const result = await TicketRepository.fetchRechargeOrders(cursor);
          if (!result.isSuccess) return { failure: ticketErrorText(result, '订单加载失败') };
          const { items, lastId, hasMore } = result.data;
          // A page may hold nothing but memberships, which are left out.
          return { items: [...items], next: lastId, goesOn: hasMore };
        },
        key: ({ id }) => id,
      }),
  );
  // Toggling replaces the array and never changes it in place, so the form's own links stay whole
  // if the person leaves.
  const [chosen] = useState<Chosen>(() => new Store({ orders: linked }));
  const count = useStore(chosen, ({ orders }) => orders.length);
  // Keeps its identity while the count changes, because the store itself is never replaced.
  const row = useCallback((order: TicketRechargeOrder) => <OrderCard order={order} chosen={chosen} />, [chosen]);
  return (
    <WhiteGround>
      <Scaffold
        title="选择充值订单"
        scrolls={false}
        leave="cross"
        footer={
          <Button wide disabled={count === 0} onClick={() => entry.close(chosen.state.orders)}>
            {count > 0 ? `确认选择 ${count} 笔` : '确认选择'}
          </Button>
        }
      >
        <PagedListView
          list={list}
          row={row}
          estimate={92}
          rowsClassName={styles.rows}
          empty={<EmptyView text="暂无可关联的充值订单" note="下拉可重新刷新订单中心" />}
        />
      </Scaffold>
    </WhiteGround>
  );
}

function OrderCard({ order, chosen }: { order: TicketRechargeOrder; chosen: Chosen }) {
  // By id, since an order linked on an earlier visit is a different object from the one loaded
  // now.
  const isChosen = useStore(chosen, ({ orders }) => orders.some(({ id }) => id === order.id));
  const toggle = () => {
    phone.haptic('selection');
    // Taking the order out first means it can't be in the list twice. Marked orders stand in the
    // order of tapping: with A and B chosen, tapping A leaves B, and tapping it again gives B, A.
    const others = chosen.state.orders.filter(({ id }) => id !== order.id);
    chosen.set({ orders: isChosen ? others : [...others, order] });
  };
  // A payTime below 1 counts as not yet paid and shows '处理中'; a createTime below 1 shows '--' in
  // place of a date.
  const { description, price, payTime, createTime, orderNumber } = order;
  return (
    <CardButton aria-pressed={isChosen} className={styles.order} onClick={toggle}>
      <IconBox of={Wallet} hue="var(--brand)" />
      <span className={styles.words}>
        <NameLine apart className={styles.what}>
          <Words>{description || '充值订单'}</Words>
          <strong>¥{yuan(price)}</strong>
        </NameLine>
        <span>
          <em data-paid={payTime >= 1}>{payTime >= 1 ? '已完成' : '处理中'}</em>
          {createTime < 1 ? '--' : FormatUtils.formatDate(createTime)}
        </span>
        <small>订单号：{orderNumber}</small>
      </span>
      <Icon of={isChosen ? CircleCheck : Circle} size={22} className={styles.mark} />
    </CardButton>
  );
}
