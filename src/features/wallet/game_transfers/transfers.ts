import { IncomeAPI } from '@/core/services/api/api_order';
import { newestIn } from '@/shared/paying/pay_once';

/** The ledger's entries about games: into one, out of one, out of all. */
const kinds = [3, 4, 5];

export const getTransfers = (cursor = 0) => IncomeAPI.getIncomeOrderList(cursor, kinds);

/** Rises with every transfer that went through. */
export const newestTransfer = async (): Promise<number | undefined> =>
  newestIn(await getTransfers(), 'income_order_list');
