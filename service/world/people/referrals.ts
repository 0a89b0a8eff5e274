import { EntryType } from '../money/ledger';
import type { Orders } from '../money/orders';
import type { Account } from './account';
import type { Device } from './device';
import { type Messages, MessageType } from './messages';

/** Percent of a referred member's plan that an agent earns, by agent level 0 to 5. */
const REBATES = [40, 46, 52, 58, 64, 70];
/** Paying referrals, and agents of at least the level below among them, that levels 1 to 5 ask for. */
const LEVEL_STEPS = [
  { paying: 5, agents: 0 },
  { paying: 20, agents: 2 },
  { paying: 50, agents: 2 },
  { paying: 100, agents: 2 },
  { paying: 400, agents: 2 },
];
/** The level that comes with a plan. */
const LEVEL_OF_PLAN: Readonly<Record<number, number>> = { 3: 4, 4: 5 };

export const rebateOf = (account: Account) => REBATES[account.recommend_level] ?? REBATES[0]!;

/** The link that `npm start -- --invite` takes. */
export const invitationOf = ({ id }: Account, address: string) => `${address}/invite?agent=${id}`;

export class Referrals {
  /** Those that have had an account. */
  private readonly phones = new Set<string>();

  constructor(
    private readonly people: ReadonlyMap<number, Account>,
    private readonly orders: Pick<Orders, 'members'>,
    private readonly messages: Messages,
  ) {}

  /** A phone accepts an invitation once, with its first account. */
  join(member: Account, { device_id, agent }: Device): void {
    if (this.phones.has(device_id)) return;
    this.phones.add(device_id);
    member.agent = agent;
    const inviter = this.people.get(Number(agent));
    const text = `${member.username}接受了你的邀请。`;
    if (inviter) this.messages.send(inviter, MessageType.system, { text });
  }

  resume(): void {
    for (const { device_id } of this.people.values()) if (device_id !== '') this.phones.add(device_id);
  }

  /** Newest first. */
  of(account: Account): Account[] {
    const code = String(account.id);
    return [...this.people.values()].filter((each) => each.agent === code).sort((a, b) => b.id - a.id);
  }

  /** Those of them who have paid for a plan. */
  payingOf(account: Account): Account[] {
    const members = this.orders.members();
    return this.of(account).filter((each) => members.has(each));
  }

  /** Called when a member pays for a plan: whoever referred them earns, and so do better agents further up. */
  reward(member: Account, price: number, planId: number, now: number): void {
    this.raise(member, LEVEL_OF_PLAN[planId] ?? 0);
    const seen = new Set([member]);
    let given = 0;
    let agent = this.people.get(Number(member.agent));
    while (agent && !seen.has(agent)) {
      const rate = rebateOf(agent);
      const what = seen.size === 1 ? '推广返利' : '级差收益';
      if (rate > given) {
        const share = Math.floor((price * (rate - given)) / 100);
        agent.ledger.earn(EntryType.referral, share, `${what}：${member.username}`, now);
        const text = `${member.username}开通了会员，${what} ¥${(share / 100).toFixed(2)} 已到钱包。`;
        this.messages.send(agent, MessageType.system, { text });
      }
      given = Math.max(given, rate);
      seen.add(agent);
      this.raise(agent, this.earnedLevel(agent));
      agent = this.people.get(Number(agent.agent));
    }
  }

  /** Nobody falls back. */
  private raise(account: Account, level: number): void {
    account.recommend_level = Math.max(account.recommend_level, level);
  }

  private earnedLevel(account: Account): number {
    const referred = this.of(account);
    const paying = this.payingOf(account).length;
    const reached = LEVEL_STEPS.findLastIndex(
      (step, below) =>
        paying >= step.paying && referred.filter((each) => each.recommend_level >= below).length >= step.agents,
    );
    return reached + 1;
  }
}
