/*
 * Checks how referral income, agent levels and invitations work out. The tests share the people,
 * the paying members, the messages and one running id, so each makes its own agents to stay apart
 * from the others.
 */
import { expect, test } from 'vitest';
import { Account } from './account';
import { Messages } from './messages';
import { Referrals } from './referrals';

let id = 0;
const people = new Map<number, Account>();
function person(agent?: Account, more: Partial<Account> = {}): Account {
  const account = Object.assign(new Account(++id, `人${id}`, 0, () => ++id), more);
  if (agent) account.agent = String(agent.id);
  people.set(account.id, account);
  return account;
}
const members = new Set<Account>();
const messages = new Messages(() => ++id);
/**
 * The set takes the place of the orders: adding an account to it makes that account a paying
 * member.
 */
const referrals = new Referrals(people, { members: () => members }, messages);

test('whoever referred a member earns, and better agents further up the difference', () => {
  const diamond = person(undefined, { recommend_level: 5 });
  const bronze = person(diamond, { recommend_level: 1 });
  const plain = person(bronze);
  const member = person(plain);
  referrals.reward(member, 10_000, 1, 0);
  // Rates are 40, 46 and 70 percent, and each agent gets only what exceeds the highest rate below:
  // 40, then 6, then 24 percent of 10,000.
  expect([plain, bronze, diamond].map(({ ledger }) => ledger.balance)).toEqual([4000, 600, 2400]);
});

test('levels follow the paying members and agents that somebody referred; a large plan brings one at once', () => {
  const agent = person();
  const refer = (count: number, more: Partial<Account>) => {
    for (let at = 0; at < count; at++) members.add(person(agent, more));
    const last = person(agent);
    members.add(last);
    referrals.reward(last, 100, 1, 0);
    return agent.recommend_level;
  };
  // A membership that was a gift brings nobody anything.
  for (let at = 0; at < 5; at++) person(agent, { vip_level: 1 });
  // Each call adds one member more than its count, so this makes 4 paying members, one short of
  // level 1.
  expect(refer(3, {})).toBe(0);
  expect(refer(0, {})).toBe(1);
  // Now 26 have paid, enough for level 2, but none of them is an agent of level 1 yet.
  expect(refer(20, {})).toBe(1);
  expect(refer(2, { recommend_level: 1 })).toBe(2);

  const buyer = person();
  referrals.reward(buyer, 19_900, 3, 0);
  expect(buyer.recommend_level).toBe(4);
});

test('a phone accepts one invitation, whatever accounts it takes later', () => {
  const agent = person();
  const phone = { device_id: 'a phone', agent: String(agent.id), user_guid: '', tid: '', qr_login_signature: '' };
  const [first, second] = [person(), person()];
  referrals.join(first, phone);
  referrals.join(second, phone);
  // The second account comes from a known device, so it gets no agent and the inviter no second
  // message.
  expect(referrals.of(agent)).toEqual([first]);
  expect(messages.of(agent).map(({ text }) => text)).toEqual([`${first.username}接受了你的邀请。`]);
});
