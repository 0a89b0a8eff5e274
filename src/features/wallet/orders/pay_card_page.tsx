/*
 * Shows the bank card to which an order's money is to be transferred, with a ten-minute countdown.
 * The order comes in the route's arguments; without its transfer details the page closes itself.
 * While the details are shown, an order watch runs beside the countdown and decides how the page
 * ends: a payment refreshes the user and puts the success page in place, and a given-up order
 * closes the page with a toast. A countdown that has run out, or an amount that doesn't fit the
 * price, hides the card details.
 */
import { useEffect } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { UserSessionService } from '@/core/services/user_session_service';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Order, OrderExtInfo } from '@/domain/models/order';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { ErrorView } from '@/kit/widgets/status_view';
import { OrderWatch } from '@/shared/paying/order_watch';
import { CopyRow } from './copy_row';
import styles from './pay_card_page.module.css';
import { usePassed } from './use_passed';

/**
 * Ten minutes in milliseconds. The note under the countdown names the ten minutes in words, so
 * both must change together.
 */
const time = 600_000;

/** Whole yuan, unlike the order's price: far from it, one of the two is in the wrong unit. */
const isUsable = ({ bill_price }: OrderExtInfo, { price }: Order) =>
  bill_price > 0 && Math.abs(bill_price - price / 100) <= price / 200;

/** How an order is paid by a transfer to a bank card. */
export function PayCardPage({ args }: RouteProps<'/pay_card'>) {
  const entry = useEntry();
  const order = args?.order;
  const transfer = order?.ext_info;
  useEffect(() => {
    // Closing changes the router, so it waits for an effect; until then the page draws nothing.
    if (!transfer) entry.close();
  }, [transfer, entry]);
  if (!order || !transfer) return null;
  return <Transfer entry={entry} order={order} transfer={transfer} />;
}

function Transfer({ entry, order, transfer }: { entry: Entry; order: Order; transfer: OrderExtInfo }) {
  const { bill_price, accept_name, bank_name, card_num } = transfer;
  const branch = transfer.province + transfer.city + transfer.country + transfer.node;
  // The time passed is cut to whole seconds, so the countdown moves in full steps: after 1999 ms,
  // 599000 ms are left.
  const left = time - Math.trunc(usePassed() / 1000) * 1000;
  // This stands before the early return for trouble, so the watch goes on when the countdown runs
  // out, and a payment found after that still leads to the success page.
  useEffect(() => {
    const onPaid = async () => {
      await UserSessionService.refreshUserInfoAndPermission();
      // The person may have left the page during the refresh, and then the stack must stay as it
      // is.
      if (entry.isOpen) showPaid(entry, bill_price);
    };
    // Nobody shall transfer money for an order that is no more.
    const onGivenUp = (reason: string) => {
      ToastService.error(reason);
      entry.close();
    };
    const watch = new OrderWatch(order.order_number, onPaid, onGivenUp);
    return () => watch.dispose();
  }, [order, bill_price, entry]);

  // Both footer buttons run this and report nothing about the payment; the success page comes from
  // the watch alone.
  const toOrders = () => entry.leadTo('/my/transaction');
  const isOver = left <= 0;
  // A timeout goes before a wrong amount. For a price of 10000 fen, which is 100 yuan, a
  // bill_price from 50 to 150 passes.
  const trouble = isOver
    ? '支付超时，请返回并重新下单支付！'
    : isUsable(transfer, order)
      ? undefined
      : '转账金额有误，请勿转账，返回后重新下单或联系客服';
  if (trouble)
    return (
      <Scaffold title="转账到银行卡" account>
        <ErrorView text={trouble} action={{ text: '返回', run: () => entry.close() }} />
      </Scaffold>
    );
  return (
    <Scaffold
      title="转账到银行卡"
      account
      footer={
        <div className={styles.ways}>
          <Button look="plain" onClick={toOrders}>
            未支付
          </Button>
          <Button onClick={toOrders}>已支付</Button>
        </div>
      }
    >
      <div className={styles.cards}>
        <Card className={styles.time}>
          <p role="timer">支付倒计时：{FormatUtils.formatDateTimeDifference(left)}</p>
          <small>请勿退出该界面并在10分钟内完成支付{bill_price}元，过期支付或修改金额导致不到账平台概不负责！</small>
        </Card>
        <Card className={styles.rows}>
          <CopyRow label="支付金额" text={`${bill_price}`} what="支付金额">
            <b className={styles.sum}>{bill_price}元</b>
          </CopyRow>
        </Card>
        <Card className={styles.rows}>
          <Heading>收款人银行卡</Heading>
          <p className={styles.hint}>请使用手机银行APP进行转账，复制卡号选择相应的银行</p>
          <CopyRow label="姓名" text={accept_name} what="收款人姓名" />
          <CopyRow label="银行" text={`${bank_name} ${branch}`} what="银行名称">
            {bank_name}
            <br />
            {branch}
          </CopyRow>
          <CopyRow label="卡号" text={card_num} what="银行卡号" />
        </Card>
      </div>
    </Scaffold>
  );
}

/** Takes the place of this page and of the one from which the payment was begun. */
function showPaid(entry: Entry, yuan: number): void {
  const { stack } = navigator;
  // Looked up before anything is closed, while this page still has its place in the stack. If it's
  // the first one, the index is -1 and begun is undefined, hence the optional access below.
  const begun = stack[stack.indexOf(entry) - 1];
  const args = { title: '支付成功', description: `您已成功支付：¥${yuan}元`, type: 2 };
  const isBegun = begun?.name === '/my/recharge' || begun?.name === '/my/vip';
  // With the recharge or membership page beneath, this page closes and that one is replaced, so
  // going back doesn't lead to a finished purchase. Over any other page, only this one is
  // replaced.
  if (isBegun) entry.close();
  (isBegun ? begun : entry).replace('/pay_success', args);
}
