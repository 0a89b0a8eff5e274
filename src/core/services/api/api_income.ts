import type { Recommend } from '@/domain/models/agent';
import type { IncomeOrder } from '@/domain/models/order';
import { later, positive, post, usText } from './api_request';

type Ledger = { income_order_list: IncomeOrder[]; last_id: number; user_count: number };

/** What comes into the wallet, by agents too, and the ledger of all that moves. */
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
