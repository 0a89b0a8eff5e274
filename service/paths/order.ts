/*
 * Takes an account's orders from creation through status and listing, and opens plans, gifts and
 * the nxpay page. The order store in the shared world holds the state; the functions here read the
 * parameters, check what the account may see and shape the answer. The catalogue answers are built
 * once and given to every caller.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { orderRecord } from '../world/money/orders';
import { PAYMENT_CHANNELS, PRICE_PLANS } from '../world/money/plans';
import { pageBelow } from '../world/paging';

const PAGE = 20;

/** Invented houses: the keys are words, since clients keep the order of an object only then. */
const BANKS = {
  yunfan: { ID: 1, Name: '云帆银行', BankCode: 'YFB' },
  jianghai: { ID: 2, Name: '中国江海银行', BankCode: 'JHB' },
  nanshan: { ID: 3, Name: '南山商业银行', BankCode: 'NSB' },
  qinghe: { ID: 4, Name: '中国青禾银行', BankCode: 'QHB' },
  beidou: { ID: 5, Name: '北斗储蓄银行', BankCode: 'BDB' },
  chenxi: { ID: 6, Name: '晨曦农商银行', BankCode: 'CXB' },
};

/**
 * Freezing is shallow: it fixes the wrapper that all calls share, not the rows inside.
 */
const plans = Object.freeze({ list: PRICE_PLANS });
const channels = Object.freeze({ payment: PAYMENT_CHANNELS });
const banks = Object.freeze({ bank_list: BANKS });

function create({ account, params, world, address, now }: Call) {
  // The order has to exist before the answer is built, because its number ends the payment
  // address.
  const order = world.orders.create(account, params.int('plan_id'), params.int('payment'), params.int('money'), now);
  const answer = { order: orderRecord(order), pay_url: `${address}/pay/${order.order_number}` };
  // Only transfers carry the bank details below. There an order of 39900 fen shows a `bill_price`
  // of "399".
  if (!order.isTransfer) return answer;
  return {
    ...answer,
    ext_info: {
      // Whole yuan, unlike all other money.
      bill_price: String(order.price / 100),
      card_num: '6200000000001234567',
      accept_name: '云小帆（演示）',
      bank_name: '云帆银行',
      province: '示例省',
      city: '云海市',
      country: '',
      node: '港口路支行',
      merchant_code: 'DEMO',
      merchant_order: order.order_number,
      flash_id: '',
      status: 0,
      message: '',
    },
  };
}

function list({ account, params, world }: Call) {
  // Type 1 keeps just the orders without a plan, those whose `price_plan` is 0; other values keep
  // them all.
  const mine = world.orders.of(account).filter((each) => params.int('order_type') !== 1 || each.price_plan === 0);
  const { rows, last_id } = pageBelow(mine, params.int('last_id'), PAGE, (each) => each.id);
  return { orders: rows.map(orderRecord), last_id };
}

function openVip({ account, params, world, now }: Call) {
  // The plan comes from the table, so price and length never depend on the request; an unknown id
  // is refused before anything changes.
  const plan = PRICE_PLANS.find((each) => each.id === params.int('plan'));
  if (!plan) throw new Refusal(Code.wrongParameter, '套餐不存在');
  world.orders.openPlan(account, plan, now);
  return {};
}

export const order: Handlers = {
  '/price_plan/list': () => plans,
  '/order/payment_list': () => channels,
  '/order/bank_list': () => banks,
  '/order/create': create,
  '/order/status': ({ account, params, world }) => {
    const found = world.orders.find(params.text('order_number'));
    // An unknown number and another account's order get the same refusal, so the answer does not
    // tell which of the two it was.
    if (found?.account !== account) throw new Refusal(Code.orderGone, '订单不存在');
    if (found.cancelled) throw new Refusal(Code.orderGone, '订单已取消');
    return { order: orderRecord(found) };
  },
  '/order/list': list,
  '/order/open_vip': openVip,
  '/order/user_enter_nxpay': ({ account, address }) => ({ url: `${address}/nx/${account.pageKey}` }),
  '/order/get_user_nxpay_balance': ({ account }) => ({ balance: yuan(account.nxBalance) }),
  '/gift/use': ({ account, params, world, now }) => ({ days: world.gifts.use(account, params.text('key'), now) }),
};

/** Whole yuan without a point: clients read other texts as nothing. */
export const yuan = (fen: number) => (fen % 100 === 0 ? String(fen / 100) : (fen / 100).toFixed(2));
