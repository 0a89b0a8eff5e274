import { signedOutCodes } from '@/core/network/request_protocol';
import { navigator } from '@/core/router/navigator';
import { OrderAPI } from '@/core/services/api/api_order';
import { UserSessionService } from '@/core/services/user_session_service';
import { appLog } from '@/core/utils/log_service';
import { parseOutsideLink } from '@/core/utils/outside_link';
import { noAnswer } from '@/domain/api_answer';
import { Order, OrderExtInfo, type OrderPayment } from '@/domain/models/order';
import { isObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { price } from '../money/money';
import { goesOn } from '../once/endings';
import { isUnderWay } from '../once/once';
import { showPayDialog } from './order_status_dialog';
import { askForPayment } from './order_watch';
import { payOnce } from './pay_once';
import { getPayment, type PaymentKind } from './payment_channels';

/** What an order is for: a plan, or with plan 0 a top-up; in fen. */
export interface Purchase {
  planId: number;
  money: number;
  kind: PaymentKind;
}

const between = 60;

/** When the last order was created; shared by all pages, and forgotten with the client. */
let lastOrderTime = Number.NEGATIVE_INFINITY;

function isTooEarly(): boolean {
  const passed = Math.trunc((phone.now() - lastOrderTime) / 1000);
  // A clock that was set back says nothing about the last one.
  if (passed >= between || passed < 0) return false;
  KxDialog.alert('1分钟内只能创建一个订单，请稍后再试！');
  return true;
}

type NewOrder = { channel: OrderPayment; order: Order; payUrl: string };

/** Leads an order to its payment. */
export const PaymentService = {
  getPayment,

  /** Creates the order through the first channel that takes it, and leads to where it is paid. */
  async startPay({ planId, money }: Purchase, channels: readonly OrderPayment[]): Promise<void> {
    if (isTooEarly()) return;
    // Once both were paid, nobody could tell one order from the other.
    const [first] = channels;
    if (first && (await isUnderWay({ kind: 'order', plan: planId, sum: money, channel: first.id })))
      return KxDialog.alert(goesOn);
    const created = await runWithLoading('交易发起中...', () => createOrder(planId, money, channels)).catch(
      (error: unknown) => {
        appLog(`[Payment] ${error}`);
        return { failure: '订单创建失败：未知原因' };
      },
    );
    if (created === 'manual') void navigator.push('/my/onlineservice', { sendmsg: '人工支付' });
    else if ('failure' in created) sayFailure(created, channels[0]);
    else await leadToPayment(created, money);
  },

  /** Pays out of the NX wallet, which the service settles at once. */
  async startSingleNXPay({ planId, money }: Purchase, channels: readonly OrderPayment[]): Promise<void> {
    if (isTooEarly()) return;
    for (const channel of channels) {
      appLog(`尝试支付渠道：${channel.name}`);
      const order = { kind: 'order', plan: planId, sum: money, channel: channel.id } as const;
      const payment = await payOnce(order, { loading: '交易发起中...' });
      if (!payment) return;
      if (payment.state === 'done') {
        lastOrderTime = phone.now();
        KxDialog.alert('充值成功！');
        return UserSessionService.refreshUserInfoAndPermission();
      }
      KxDialog.alert('充值失败！');
      ToastService.error(`订单创建失败：${payment.reason || '未知原因'}`);
      if (payment.code === noAnswer) return;
    }
  },
};

/** `isRefused` when the channels were asked and said no. */
type NoOrder = { failure: string; isRefused?: boolean };

/** `manual` for an order that customer service takes. */
async function createOrder(
  planId: number,
  money: number,
  channels: readonly OrderPayment[],
): Promise<NewOrder | NoOrder | 'manual'> {
  let failure = '';
  for (const channel of channels) {
    appLog(`尝试支付渠道：${channel.name}`);
    if (channel.arg2.includes('人工支付')) return 'manual';
    const { code, data, error } = await OrderAPI.create(planId, channel.id, money);
    if (Number(code) === 1) {
      lastOrderTime = phone.now();
      const order = Order.fromJson(data?.order);
      const transfer = isObject(data?.ext_info) ? OrderExtInfo.fromJson(data.ext_info) : null;
      return { channel, order: { ...order, ext_info: transfer }, payUrl: String(data?.pay_url ?? '') };
    }
    failure = `订单创建失败：${error || '未知原因'}`;
    appLog(`${channel.name} ${failure}`);
    // Without a network the other channels would only let people wait, and whoever was signed out hears of that.
    if (code === noAnswer || signedOutCodes.has(code)) return { failure };
  }
  return { failure, isRefused: true };
}

function sayFailure({ failure, isRefused }: NoOrder, first: OrderPayment | undefined): void {
  if (failure === '') return;
  ToastService.error(failure);
  const kind = ['微信', '支付宝'].find((name) => first?.name.includes(name));
  if (kind && isRefused) KxDialog.alert(`"${kind}"支付暂时无法使用，您可以选择银联转账方式进行付款！`);
}

async function leadToPayment({ channel, order, payUrl }: NewOrder, money: number): Promise<void> {
  if (order.ext_info) return void navigator.push('/pay_card', { order });
  const link = parseOutsideLink(payUrl);
  if (channel.arg4 === 'webview' && link?.kind === 'web') {
    await navigator.push('/web', { title: channel.name, url: link.url });
    return afterPaymentPage(order, money);
  }
  if (!link || !phone.canOpen(link.url)) return ToastService.error('无法打开支付链接，请确认系统浏览器安装正确');
  void phone.openOutside(link.url);
  showPayDialog(order, () => showPaid(money));
}

/** Its page has closed, paid or not: the account is read anew before anything is said. */
async function afterPaymentPage(order: Order, money: number): Promise<void> {
  const [answer] = await runWithLoading('支付确认中...', () =>
    Promise.all([askForPayment(order.order_number), UserSessionService.refreshUserInfo()]),
  );
  void UserSessionService.updateUserPermission();
  // Whoever left without paying has changed their mind.
  if (answer === 'open') return;
  if (answer === 'paid') showPaid(money);
  else if (answer.isFinal) ToastService.show(answer.trouble);
  else showPayDialog(order, () => showPaid(money));
}

const showPaid = (money: number): void =>
  void navigator.push('/pay_success', {
    title: '支付成功',
    description: `您已成功支付：¥${price(money)}元`,
    type: 2,
  });
