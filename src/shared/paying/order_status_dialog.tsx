/*
 * Shows a dialog that stands while an OrderWatch asks whether an order has been paid. The watch
 * ends it in one of two ways: payment refreshes the user, closes the dialog and calls `onPaid`,
 * while an order that is gone closes it with a reason. Until then the watch's state decides the
 * text.
 */
import { type Entry, navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { Order } from '@/domain/models/order';
import { DialogBody } from '@/kit/dialogs/dialog_body';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './order_status_dialog.module.css';
import { OrderWatch } from './order_watch';

/** Waits over the page until an order has been paid elsewhere. */
export function showPayDialog(order: Order, onPaid: () => void): void {
  navigator.open({
    kind: 'dialog',
    name: 'pay',
    view: (entry) => <PayDialog entry={entry} order={order} onPaid={onPaid} />,
  });
}

function PayDialog({ entry, order, onPaid }: { entry: Entry; order: Order; onPaid: () => void }) {
  const watch = useOwned(
    () =>
      new OrderWatch(
        order.order_number,
        async () => {
          // Awaited first, so that `onPaid` runs after the user's balance and rights were asked
          // for anew.
          await UserSessionService.refreshUserInfoAndPermission();
          entry.close();
          onPaid();
        },
        (reason) => {
          entry.close();
          ToastService.show(reason);
        },
      ),
  );
  // A lapsed order is still being watched, only less often, so a late payment can close the dialog
  // even under the lapsed text. `trouble` is separate and clears with the next good answer.
  const { trouble, hasLapsed } = useStore(watch);
  return (
    <section className={styles.card}>
      <DialogBody>
        <h3>
          {!hasLapsed && <Spinner size={20} brand />}
          {hasLapsed ? '订单已失效' : '支付确认中'}
        </h3>
        <p>
          {hasLapsed
            ? '未在30分钟内收到付款，请重新下单。如已支付，请联系在线客服并提供支付凭证为您人工入账。'
            : '该窗口可关闭，正常情况下支付成功30分钟内到账，如支付后超过30分钟未到账请联系在线客服并提供支付凭证为您人工入账。'}
        </p>
        {trouble && (
          <p className={styles.trouble} role="status">
            {trouble}
          </p>
        )}
      </DialogBody>
      <div className={styles.ways}>
        <Button look="plain" size="middle" onClick={() => entry.close()}>
          关闭
        </Button>
        <Button
          size="middle"
          onClick={() => {
            // The watch may have closed the dialog just before the tap, or the tap may come twice;
            // the page must not be pushed then.
            if (!entry.isOpen) return;
            entry.close();
            void navigator.push('/my/transaction');
          }}
        >
          查看订单
        </Button>
      </div>
    </section>
  );
}
