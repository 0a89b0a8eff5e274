import type { Recommend } from '@/domain/models/agent';
import type { IncomeOrder } from '@/domain/models/order';
import { later, positive, read, usText } from './api_request';

type Ledger = { income_order_list: IncomeOrder[]; last_id: number; user_count: number };

/** What comes into the wallet, by agents too, and the ledger of all that moves. */
export const IncomeAPI = {
  getMy: () => read<Recommend>('/income/my'),
  /** The people stand in `list` beside the code, and so does `last_id`. */
  getDetails: (lastId: number) => read('/income/details', { last_id: positive(lastId) }),
  getOrderList: (lastId: number) => read<Ledger>('/income/income_order_list', { last_id: positive(lastId) }),
  getIncomeOrderList: (lastId: number, type: number[]) =>
    read<Ledger>('/income/income_order_list', { last_id: later(lastId), type }),
  getAdUrl: () => read<{ url: string }>('/income/get_ad_url', { t: usText() }),
  getTopUser: () => read('/income/top_user', { t: usText() }),
};
