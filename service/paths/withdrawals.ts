/*
 * Takes requests to withdraw money and lists an account's earlier withdrawals, bank and other
 * payouts apart.
 */
import type { Call, Handlers } from '../call';
import { withdraw, withdrawalStatus } from '../world/money/withdrawals';
import { pageBelow } from '../world/paging';

const PAGE = 20;

/**
 * Anything but "nxpay" counts as a bank, a missing type included.
 */
const isToBank = ({ params }: Call) => params.text('pay_type') !== 'nxpay';

export const withdrawals: Handlers = {
  '/user/withdrawal2': (call) => {
    withdraw(call.account, call.params.int('money'), isToBank(call), call.now);
    return {};
  },
  '/user/withdrawal_list': (call) => {
    const { account, params, now } = call;
    // The filter makes a copy, so reversing it leaves the account's own list in order.
    const mine = account.withdrawals.filter((each) => each.toBank === isToBank(call)).reverse();
    const { rows, last_id } = pageBelow(mine, params.int('last_id'), PAGE, (each) => each.id);
    // A price of 100 with a fee of 5 pays out 95, a refused one 0, with the refusal as its
    // description.
    const orders = rows.map((each) => ({
      id: each.id,
      create_time: each.create_time,
      description: each.refusal ?? each.description,
      price: each.price,
      status: withdrawalStatus(each, now),
      service_fee: String(each.fee),
      actual_amount: each.refusal === undefined ? each.price - each.fee : 0,
      user_id: account.id,
      type: each.toBank ? 1 : 2,
    }));
    return { orders, last_id };
  },
};
