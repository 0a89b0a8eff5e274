/*
 * Carries an order from price plan to payment. Plans and ways to pay are read first, `create`
 * answers with the order and a `pay_url`, and `getStatus` then asks by the order's number.
 */
import type { Order, OrderBank, OrderExtInfo, OrderPayment, PricePlan } from '@/domain/models/order';
import type { MissionName } from '@/platform/contract/missions';
import { laterOrTime, msNumber, msText, read, write } from './api_request';

type NewOrder = { order: Order; ext_info: OrderExtInfo; pay_url: string };

/** Money is in fen. */
export const OrderAPI = {
  // `t` is a number here and in `getPaymentList`, but a text in `getBankList`.
  getPricePlanList: () => read<{ list: PricePlan[] }>('/price_plan/list', { t: msNumber() }),
  getPaymentList: () => read<{ payment: OrderPayment[] }>('/order/payment_list', { t: msNumber() }),
  getBankList: () => read<{ bank_list: Record<string, OrderBank> }>('/order/bank_list', { t: msText() }),
  create: (plan_id: number, payment: number, money: number, mission?: MissionName) =>
    write<NewOrder>('/order/create', { plan_id, payment, money }, { mission }),
  getStatus: (order_number: string) => read<{ order: Order }>('/order/status', { order_number }),
  getList: (lastId: number, order_type?: number) =>
    read<{ orders: Order[]; last_id: number }>('/order/list', { ...laterOrTime(lastId), order_type }),
  // The plan goes as a text under `plan`, so 3 becomes "3"; `create` sends it as a number under
  // `plan_id`.
  openVip: (planId: number, mission?: MissionName) => write('/order/open_vip', { plan: String(planId) }, { mission }),
  enterNxpay: () => read<{ url: string }>('/order/user_enter_nxpay'),
  /** The balance is a text in yuan. */
  getNxpayBalance: () => read<{ balance: string }>('/order/get_user_nxpay_balance'),
};
