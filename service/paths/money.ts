/*
 * Serves price plans and payment channels from fixed tables built once at load, without looking at
 * the account or the request. The handlers name `plans` and `channels` before their definitions,
 * which works because the arrows run only when called, after the module has loaded.
 */
import type { Handlers } from '../call';

/**
 * Lengths count in days and prices in fen: 19900 / 365 is about 54 fen a day, which bears out the
 * text of plan 3.
 */
const DAY = 1;

/** Exactly four: the client names the levels 4 to 1 after them, the longest first. */
export const pricePlans = [
  { id: 4, name: '永久卡', price: 39900, price_origin: 59900, days: 3650 * DAY, description: '一次开通，长期有效' },
  { id: 3, name: '年卡', price: 19900, price_origin: 29900, days: 365 * DAY, description: '每天不到六毛钱' },
  { id: 2, name: '季卡', price: 8800, price_origin: 11800, days: 90 * DAY, description: '一季好片，慢慢看' },
  { id: 1, name: '月卡', price: 3800, price_origin: 3800, days: 30 * DAY, description: '先看一个月' },
];

const WEB = 'webview';
/**
 * `more` is spread last so that it overrides the defaults, as with `arg2` of channel 7.
 */
const channel = (id: number, name: string, arg1: string, arg3: 'pay' | 'vip', more: object = {}) => ({
  id,
  name,
  show_index: id,
  description: '',
  arg1,
  arg2: '',
  arg3,
  arg4: '',
  enable: true,
  icon_url: '',
  ...more,
});

const paymentChannels = [
  channel(1, '微信支付一', '10000-100000', 'pay', { arg4: WEB }),
  channel(2, '微信支付二', '10000-100000', 'pay', { arg4: WEB }),
  channel(3, '支付宝扫码', '10000,20000,30000', 'pay'),
  channel(4, '银联转账', '10000-1000000', 'pay'),
  channel(5, '优先通道', '10000-50000', 'pay', { arg4: WEB }),
  channel(6, 'nxpay', '10000-1000000', 'pay'),
  channel(7, '人工支付', '10000-1000000', 'pay', { arg2: '人工支付' }),
  channel(8, '微信支付一', '1000-100000', 'vip', { arg4: WEB }),
  channel(9, '支付宝扫码', '3800,8800,19900,39900', 'vip'),
  channel(10, 'nxpay', '1000-1000000', 'vip'),
];

export const money: Handlers = {
  '/price_plan/list': () => plans,
  '/order/payment_list': () => channels,
};

const plans = Object.freeze({ list: pricePlans });
const channels = Object.freeze({ payment: paymentChannels });
