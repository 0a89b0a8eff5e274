/*
 * Finds the channels that take a purchase's sum, shows them in a dialog and starts the payment
 * through the chosen ones. The NX wallet takes a way of its own: its balance decides whether the
 * person may pay from it at once, is sent to fill it, or hears that it can't be read.
 */
import { loadPaymentList } from '@/core/services/order_catalogues';
import { UserSessionService } from '@/core/services/user_session_service';
import type { OrderPayment } from '@/domain/models/order';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import type { NxWallet } from './nx_wallet';
import { isNxWallet } from './payment_channels';
import { showPaymentDialog } from './payment_dialog';
import { PaymentService, type Purchase } from './payment_service';

/** Lets the person choose how to pay, and pays that way. */
export async function choosePayment(purchase: Purchase, wallet: NxWallet, payFromBalance?: () => void): Promise<void> {
  if (!UserSessionService.checkLogin()) return;
  // A function, since the list is read again after loading.
  const fitting = () => PaymentService.getPayment(purchase.money, purchase.kind);
  // They may have been closed when the client began.
  if (fitting().length === 0) await runWithLoading('加载中...', loadPaymentList);
  const payments = fitting();
  if (payments.length === 0) {
    KxDialog.alert('暂无可用支付渠道，请联系在线客服');
    return;
  }
  // Not awaited, so the dialog shows at once. If the balance is still missing when the wallet is
  // chosen, payFromNxWallet loads it.
  void wallet.load();
  showPaymentDialog({
    payments,
    wallet,
    payCallBack(channels) {
      if (isNxWallet(channels[0]!)) void payFromNxWallet(purchase, channels, wallet);
      else void PaymentService.startPay(purchase, channels);
    },
    balancePayCallBack: payFromBalance,
  });
}

async function payFromNxWallet(purchase: Purchase, channels: readonly OrderPayment[], wallet: NxWallet): Promise<void> {
  // Undefined means that no answer has come yet, while an empty string is an answer without a
  // balance. `covers` counts both as 0, so the branches below have to tell them apart.
  if (wallet.state.balance === undefined) await runWithLoading('正在查询余额...', () => wallet.loadBalance());
  const open = () => void wallet.open();
  if (wallet.covers(purchase.money))
    showNXpayDialog(() => void PaymentService.startSingleNXPay(purchase, channels), open);
  else if (wallet.state.balance === undefined) ToastService.error('NX钱包余额查询失败，请稍后重试');
  else if (wallet.state.balance === '') void KxDialog.showCustomDialog(() => {}, { text: 'NX钱包余额为0' });
  else void KxDialog.showCustomDialog(open, { text: 'NX钱包余额不足，请前往充值', yes: '前往NX钱包' });
}

/**
 * The buttons are used against their names: the cancel button pays the present sum, and the
 * confirming one opens the wallet.
 */
function showNXpayDialog(topUp: () => void, openWallet: () => void): void {
  void KxDialog.showCustomDialog(openWallet, {
    text: '使用NX钱包充值当前金额或前往NX钱包',
    cancel: '确定充值',
    cancelCallBack: topUp,
    yes: '前往NX钱包',
  });
}
