import type { Recommend } from '@/domain/models/agent';
import type { Message } from '@/domain/models/message';
import type { IncomeOrder, Order, OrderBank, OrderExtInfo, OrderPayment, PricePlan } from '@/domain/models/order';
import type { MissionName } from '@/platform/contract/missions';
import {
  filled,
  later,
  laterOrTime,
  msNumber,
  msText,
  type Page,
  positive,
  post,
  postRemoval,
  usText,
} from './api_request';

type NewOrder = { order: Order; ext_info: OrderExtInfo; pay_url: string };
type Ledger = { income_order_list: IncomeOrder[]; last_id: number; user_count: number };

/** Money is in fen. */
export const OrderAPI = {
  getPricePlanList: () => post<{ list: PricePlan[] }>('/price_plan/list', { t: msNumber() }),
  getPaymentList: () => post<{ payment: OrderPayment[] }>('/order/payment_list', { t: msNumber() }),
  getBankList: () => post<{ bank_list: Record<string, OrderBank> }>('/order/bank_list', { t: msText() }),
  create: (plan_id: number, payment: number, money: number, mission?: MissionName) =>
    post<NewOrder>('/order/create', { plan_id, payment, money }, { mission }),
  getStatus: (order_number: string) => post<{ order: Order }>('/order/status', { order_number }),
  getList: (lastId: number, order_type?: number) =>
    post<{ orders: Order[]; last_id: number }>('/order/list', { ...laterOrTime(lastId), order_type }),
  openVip: (planId: number, mission?: MissionName) => post('/order/open_vip', { plan: String(planId) }, { mission }),
  enterNxpay: () => post<{ url: string }>('/order/user_enter_nxpay'),
  /** The balance is a text in yuan. */
  getNxpayBalance: () => post<{ balance: string }>('/order/get_user_nxpay_balance'),
};

export const IncomeAPI = {
  getMy: () => post<Recommend>('/income/my'),
  /** The people stand in `list` beside the code, and so does `last_id`. */
  getDetails: (lastId: number) => post('/income/details', { last_id: positive(lastId) }),
  getOrderList: (lastId: number) => post<Ledger>('/income/income_order_list', { last_id: positive(lastId) }),
  getIncomeOrderList: (lastId: number, type: number[]) =>
    post<Ledger>('/income/income_order_list', { last_id: later(lastId), type }),
  getAdUrl: () => post<{ url: string }>('/income/get_ad_url', { t: usText() }),
  getTopUser: () => post('/income/top_user', { t: usText() }),
};

export const MessageAPI = {
  getUnreadCount: () => post<{ count: number; chat_not_read: number }>('/message/not_read', { t: usText() }),
  getList: (lastId: number, types: number[]) =>
    post<Page<Message>>('/message/list', { last_id: positive(lastId), types: filled(types) }),
  setReadAll: () => post('/message/read_all', { t: usText() }),
  clearAll: () => postRemoval('/message/clear_all', { t: usText() }),
};
