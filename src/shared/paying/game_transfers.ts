import { IncomeAPI } from '@/core/services/api/api_order';
import { type MarkedPayment, newestIn, type Payment, payByMark } from './pay_once';

/** The ledger's entries about games: into one, out of one, out of all. */
const kinds = [3, 4, 5];

export const getTransfers = (cursor = 0) => IncomeAPI.getIncomeOrderList(cursor, kinds);

/**
 * Moves money between the wallet and the games. All ways count as one, since each leaves its entry in the same
 * ledger: a lost answer is settled before anything else moves.
 */
export const transferOnce = <Data extends object>(
  transfer: Omit<MarkedPayment<Data>, 'item' | 'mark'> & { way: string },
): Promise<Payment<Data> | undefined> =>
  payByMark({
    ...transfer,
    item: 'game transfer',
    mark: async () => newestIn(await getTransfers(), 'income_order_list'),
  });
