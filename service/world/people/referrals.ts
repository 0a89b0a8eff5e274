import { EntryType } from '../money/ledger';
import type { Account } from './account';

/** Percent of a referred member's plan that the referrer earns, by agent level 0 to 5. */
const REBATES = [40, 46, 52, 58, 64, 70];
/** Paying referrals that each level from 1 on asks for. */
const LEVEL_STEPS = [3, 10, 30, 100, 300];

export const rebateOf = (account: Account) => REBATES[account.recommend_level] ?? REBATES[0]!;

export class Referrals {
  constructor(private readonly people: ReadonlyMap<number, Account>) {}

  /** Newest first. */
  of(account: Account): Account[] {
    const code = String(account.id);
    return [...this.people.values()].filter((each) => each.agent === code).sort((a, b) => b.id - a.id);
  }

  /** Called when a member pays for a plan. */
  reward(member: Account, price: number, now: number): void {
    const referrer = this.people.get(Number(member.agent));
    if (!referrer || referrer === member) return;
    const share = Math.floor((price * rebateOf(referrer)) / 100);
    referrer.ledger.earn(EntryType.referral, share, `推广返利：${member.username}`, now);
    const paying = this.of(referrer).filter((each) => each.vip_level > 0).length;
    referrer.recommend_level = LEVEL_STEPS.filter((step) => paying >= step).length;
  }
}
