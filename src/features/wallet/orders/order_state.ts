import type { Order } from '@/domain/models/order';

export type OrderState = 'paid' | 'open' | 'lapsed';

const minute = 60_000;
/** Whole minutes for which an order can be paid. */
const open = 30;

export function orderState({ pay_time, create_time }: Order, now: number): OrderState {
  if (pay_time > 0) return 'paid';
  return Math.trunc((now - create_time) / minute) > open ? 'lapsed' : 'open';
}
