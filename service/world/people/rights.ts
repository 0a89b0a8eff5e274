/*
 * Limits what an account may publish in a day by its member level. Checking and using read the
 * same counts, which live on the account and start again from zero when they are first read on
 * another day.
 */
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account, Rights as Counts } from './account';
import { noRights } from './account';

const allowance = (
  paidLong: number,
  paidShort: number,
  freeLong: number,
  freeShort: number,
  posts: number,
): Counts => ({
  can_upload_paid_long: paidLong,
  can_upload_paid_short: paidShort,
  can_upload_free_long: freeLong,
  can_upload_free_short: freeShort,
  can_post: posts,
});

/** What an account may publish on one day, by member level. */
const BY_LEVEL = [
  allowance(0, 0, 3, 3, 3),
  allowance(0, 1, 3, 3, 5),
  allowance(1, 3, 4, 4, 10),
  allowance(3, 4, 6, 6, 20),
  allowance(6, 8, 10, 10, 50),
];

const REFUSALS: Record<keyof Counts, string> = {
  can_upload_paid_long: '当前会员等级不能再发布收费长视频',
  can_upload_paid_short: '当前会员等级不能再发布收费短视频',
  can_upload_free_long: '今日可发布的长视频已用完',
  can_upload_free_short: '今日可发布的短视频已用完',
  can_post: '每日发帖数量已达上限',
};

export class Rights {
  left(account: Account, now: number): Counts {
    const used = this.usedToday(account, now);
    // A membership that has run out counts as level 0, whatever level the account still carries.
    const level = account.isVip(now) ? account.vip_level : 0;
    const given = BY_LEVEL[level] ?? BY_LEVEL[0]!;
    const left = noRights();
    // Stops at zero: someone who posted 10 times before a membership ended has 3 - 10 left, which
    // becomes 0.
    for (const key of Object.keys(given) as (keyof Counts)[]) left[key] = Math.max(0, given[key] - used[key]);
    return left;
  }

  use(account: Account, right: keyof Counts, now: number): void {
    if (this.left(account, now)[right] === 0) {
      throw new Refusal(right === 'can_post' ? Code.noPostsLeft : Code.vipOnly, REFUSALS[right]);
    }
    // The counts are the account's own object, not a copy, so adding here is what stores the use.
    this.usedToday(account, now)[right] += 1;
  }

  private usedToday({ published }: Account, now: number): Counts {
    // The day is that of the server's local time zone.
    const day = new Date(now).toDateString();
    if (published.day !== day) Object.assign(published, { day, counts: noRights() });
    return published.counts;
  }
}
