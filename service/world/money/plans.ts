export interface PricePlan {
  /** Also the member level that the plan brings. */
  id: number;
  name: string;
  price: number;
  price_origin: number;
  days: number;
  description: string;
}

/** Exactly four: clients name the member levels 4 to 1 after them, the longest first. */
export const PRICE_PLANS: readonly PricePlan[] = [
  { id: 4, name: '十年卡', price: 39_900, price_origin: 59_900, days: 3650, description: '一次开通，十年畅看' },
  { id: 3, name: '年卡', price: 19_900, price_origin: 29_900, days: 365, description: '每天不到六毛钱' },
  { id: 2, name: '季卡', price: 8_800, price_origin: 11_400, days: 90, description: '一季好片，慢慢看' },
  { id: 1, name: '月卡', price: 3_800, price_origin: 3_800, days: 30, description: '先看一个月再说' },
];

const WEB_VIEW = 'webview';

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
  balance: null as string | null,
  ...more,
});

/** `arg1` holds the amounts in fen, as a range or one by one; `arg3` says what the channel pays for. */
export const PAYMENT_CHANNELS = [
  channel(1, '微信支付', '10000-100000', 'pay', { arg4: WEB_VIEW }),
  channel(2, '微信支付', '10000-100000', 'pay', { arg4: WEB_VIEW }),
  channel(3, '支付宝扫码', '10000,20000,30000', 'pay'),
  channel(4, '银联转账', '10000-1000000', 'pay'),
  channel(5, '优先通道', '10000-50000', 'pay', { arg4: WEB_VIEW, description: '到账最快' }),
  channel(6, 'nxpay', '10000-1000000', 'pay'),
  channel(7, '人工支付', '10000-1000000', 'pay', { arg2: '人工支付' }),
  channel(8, '微信支付', '3000-100000', 'vip', { arg4: WEB_VIEW }),
  channel(9, '支付宝扫码', '3800,8800,19900,39900', 'vip'),
  channel(10, 'nxpay', '3000-1000000', 'vip'),
  channel(11, '云闪付', '10000-1000000', 'pay', { enable: false, description: '维护中' }),
];

type PaymentChannel = (typeof PAYMENT_CHANNELS)[number];

export const accepts = ({ arg1, enable }: PaymentChannel, money: number): boolean => {
  if (!enable) return false;
  if (arg1.includes(',')) return arg1.split(',').map(Number).includes(money);
  const [least = 0, most = 0] = arg1.split('-').map(Number);
  return least <= money && money <= most;
};
