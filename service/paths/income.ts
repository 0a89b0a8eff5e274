import type { Call, Handlers } from '../call';
import { Whole } from '../call';
import { EntryType } from '../world/money/ledger';
import { pageBelow } from '../world/paging';
import { invitationOf } from '../world/people/referrals';

const PAGE = 20;
const TRANSFERS: number[] = [EntryType.toGame, EntryType.fromGame, EntryType.allFromGames];

function overview({ account, world, now }: Call) {
  const referrals = world.referrals.of(account);
  const earnings = account.ledger.entries.filter((each) => each.type === EntryType.referral);
  const today = new Date(now).setHours(0, 0, 0, 0);
  const yesterday = new Date(today - 1).setHours(0, 0, 0, 0);
  const sum = (from: number, to: number) =>
    earnings.reduce((total, each) => total + (each.time >= from && each.time < to ? each.money : 0), 0);
  const levels = [0, 1, 2, 3, 4, 5].map((level) => [
    `recommend_${level}_total`,
    referrals.filter((each) => each.recommend_level === level).length,
  ]);
  return {
    recommend_level: account.recommend_level,
    today_total: sum(today, Number.POSITIVE_INFINITY),
    yesterday_total: sum(yesterday, today),
    all_total: sum(0, Number.POSITIVE_INFINITY),
    recommend_total: referrals.length,
    recommend_vip_total: world.referrals.payingOf(account).length,
    ...Object.fromEntries(levels),
  };
}

function referralList({ account, params, world }: Call) {
  const { rows, last_id } = pageBelow(world.referrals.of(account), params.int('last_id'), PAGE, (each) => each.id);
  const paying = new Set(world.referrals.payingOf(account));
  const list = rows.map((each) => {
    const { id, username, register_time, vip_time } = each;
    // Clients take everyone with a time for a paying member.
    return { id, username, register_time, vip_time: paying.has(each) ? vip_time : 0 };
  });
  return new Whole({ code: 1, error: '', data: {}, list, last_id });
}

/**
 * The whole ledger marks income by `from_id` 2 and shows plain amounts; the transfer list goes by the amount's sign.
 */
function entries({ account, params, world }: Call) {
  const types = params.ints('type');
  const isTransferList = types.some((each) => TRANSFERS.includes(each));
  const chosen = account.ledger.entries
    .filter((each) => types.length === 0 || types.includes(each.type))
    .sort((a, b) => b.id - a.id);
  const { rows, last_id } = pageBelow(chosen, params.int('last_id'), PAGE, (each) => each.id);
  return {
    income_order_list: rows.map(({ id, time, money, description }) => ({
      id,
      time,
      from_id: money > 0 ? 2 : 1,
      description,
      money: isTransferList ? money : Math.abs(money),
    })),
    last_id,
    user_count: world.referrals.of(account).length,
  };
}

export const income: Handlers = {
  '/income/my': overview,
  '/income/details': referralList,
  '/income/income_order_list': entries,
  '/income/get_ad_url': ({ account, address }) => ({ url: invitationOf(account, address) }),
  '/income/top_user': () => ({ list: [] }),
};
