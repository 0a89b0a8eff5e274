/*
 * Takes orders for plans and wallet top-ups and sees them through to payment. An order is created
 * open and paid later, or settled at once when it is paid from a balance. Each way ends in
 * `settle`, which sets the time of payment and gives out the days or the money, so it may run only
 * once for an order. Orders are kept by number in a Map, whose order of insertion gives the
 * newest.
 */
import { randomInt } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';
import { accepts, PAYMENT_CHANNELS, PRICE_PLANS, type PricePlan } from './plans';

export interface Order {
  id: number;
  account: Account;
  create_time: number;
  description: string;
  price: number;
  order_number: string;
  /**
   * 0 while unpaid; whether an order is paid is read from this alone.
   */
  pay_time: number;
  /** 0 for a top-up. */
  price_plan: number;
  channel: string;
  /** A bank transfer is described to the payer instead of opening a page. */
  isTransfer: boolean;
  /** Given up by the payer: it can no longer be paid. */
  cancelled?: boolean;
}

const EXPIRY = 30 * 60_000;

/** The days that a first top-up brings, as the top-up page promises them. */
const bonusDays = (money: number) => (money <= 80_000 ? 6 : money <= 200_000 ? 10 : 14);

export class Orders {
  private readonly byNumber = new Map<string, Order>();
  /** Channels that take no order now. */
  readonly refusing = new Set<number>();

  constructor(
    private readonly nextId: () => number,
    private readonly onPlanPaid: (member: Account, price: number, planId: number, now: number) => void,
  ) {}

  create(
    account: Account,
    planId: number,
    channelId: number,
    money: number,
    now = Date.now(),
    order_number?: string,
  ): Order {
    const channel = PAYMENT_CHANNELS.find((each) => each.id === channelId);
    const plan = PRICE_PLANS.find((each) => each.id === planId);
    // Plan 0 means a top-up and needs no plan; any other id must be known.
    if (!channel || (planId !== 0 && !plan)) throw new Refusal(Code.noOrder, '支付通道不可用');
    if (this.refusing.has(channelId)) throw new Refusal(Code.noOrder, '通道维护中，请更换支付方式');
    // A channel serves either plans or top-ups, never both.
    if (channel.arg3 !== (plan ? 'vip' : 'pay') || !accepts(channel, money)) {
      throw new Refusal(Code.noOrder, '该通道不支持此金额');
    }
    // The client sends the amount that it showed, so an outdated price is refused instead of
    // charged.
    if (plan && plan.price !== money) throw new Refusal(Code.noOrder, '套餐价格已变动，请刷新后重试');
    const isPaidAtOnce = channel.name.includes('nxpay');
    // Checked before the order is made, so a refusal leaves no order behind.
    if (isPaidAtOnce && account.nxBalance < money) throw new Refusal(Code.noMoney, 'NX钱包余额不足');
    const order = this.make(account, plan, money, channel.name, now, order_number);
    this.byNumber.set(order.order_number, order);
    if (isPaidAtOnce) {
      account.nxBalance -= money;
      this.settle(order, now);
    }
    return order;
  }

  /** A plan paid from the wallet: it stands among the orders, and was never open. */
  openPlan(account: Account, plan: PricePlan, now: number): void {
    // Spending comes first: if it throws, there is no order and no membership.
    account.ledger.spend(plan.price, `开通会员：${plan.name}`, now);
    const order = this.make(account, plan, plan.price, '账户余额', now);
    this.byNumber.set(order.order_number, order);
    this.settle(order, now);
  }

  find(number: string): Order | undefined {
    return this.byNumber.get(number);
  }

  get newest(): Order | undefined {
    return [...this.byNumber.values()].at(-1);
  }

  of(account: Account): Order[] {
    // Cancelled orders vanish from this list, but `find` still gives them.
    return [...this.byNumber.values()].filter((each) => each.account === account && !each.cancelled).reverse();
  }

  /** Everyone who has ever paid for a plan; one that was a gift does not count. */
  members(): ReadonlySet<Account> {
    // Leaves out top-ups and unpaid orders. A membership that has since run out still counts.
    const paid = [...this.byNumber.values()].filter((each) => each.price_plan > 0 && each.pay_time > 0);
    return new Set(paid.map((each) => each.account));
  }

  cancel(order: Order): void {
    // A paid order stays as it is, without an error.
    if (order.pay_time === 0) order.cancelled = true;
  }

  /** Marks an order paid and gives what was bought. A second confirmation changes nothing. */
  pay(order: Order, now = Date.now()): void {
    // Stands before the other checks, so that a repeated confirmation passes quietly even after
    // the order's time has run out.
    if (order.pay_time > 0) return;
    if (order.cancelled) throw new Refusal(Code.orderGone, '订单已取消，请重新下单');
    // Counted from creation; at exactly 30 minutes an order can still be paid.
    if (now - order.create_time > EXPIRY) throw new Refusal(Code.orderGone, '订单已过期，请重新下单');
    this.settle(order, now);
  }

  /**
   * Only builds the order; the caller must put it into the map.
   */
  private make(
    account: Account,
    plan: PricePlan | undefined,
    price: number,
    channel: string,
    now: number,
    order_number = `YF${now}${randomInt(100_000, 1_000_000)}`,
  ): Order {
    return {
      id: this.nextId(),
      account,
      create_time: now,
      description: plan ? `开通会员：${plan.name}` : '钱包充值',
      price,
      order_number,
      pay_time: 0,
      price_plan: plan?.id ?? 0,
      channel,
      isTransfer: channel.includes('转账'),
    };
  }

  /**
   * Does not look whether the order is already paid: callers must make sure, or it is given out
   * twice.
   */
  private settle(order: Order, now: number): void {
    const { account, price } = order;
    order.pay_time = now;
    const plan = PRICE_PLANS.find((each) => each.id === order.price_plan);
    if (plan) {
      // The plan's id serves as the level of membership.
      account.addVip(plan.id, plan.days, now);
      this.onPlanPaid(account, price, plan.id, now);
      return;
    }
    account.ledger.topUp(price, `${order.channel.replace('nxpay', 'NX钱包')}充值`, now);
    // Only a top-up uses up the first-payment bonus; buying a plan returns before this. A first
    // top-up of 100_000 brings 10 days at level 1.
    if (account.first_pay) {
      account.first_pay = false;
      account.addVip(1, bonusDays(price), now);
    }
  }
}

/**
 * Gives the account as its id only, and leaves out the channel and whether the order was
 * cancelled.
 */
export const orderRecord = (order: Order) => ({
  id: order.id,
  create_time: order.create_time,
  description: order.description,
  price: order.price,
  order_number: order.order_number,
  pay_time: order.pay_time,
  price_plan: order.price_plan,
  user_id: order.account.id,
  pay_result: order.pay_time > 0 ? 'success' : '',
});
