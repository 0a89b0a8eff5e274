import { randomBytes } from 'node:crypto';
import { Params } from '../call';
import { EntryType } from '../world/money/ledger';
import type { Order } from '../world/money/orders';
import { refuseNewest } from '../world/money/withdrawals';
import type { World } from '../world/world';
import { isRecord } from './body';

const DAY = 86_400_000;

/** Gives an account what a test needs: money, membership, a phone, a ban, a settled review, a used-up trial. */
async function changeAccount(world: World, given: unknown) {
  const wanted = new Params(isRecord(given) ? given : {});
  const account = world.accounts.get(wanted.text('guid')) ?? world.accountOfPhone(wanted.text('phone_of'));
  if (!account) throw new Error('"guid" or "phone_of" must name a known account');
  if (wanted.has('add_money')) account.ledger.earn(EntryType.earnings, wanted.int('add_money'), '系统调整');
  if (wanted.has('vip_level')) {
    account.vip_level = wanted.int('vip_level');
    account.vip_time = account.vip_level > 0 ? Date.now() + wanted.int('vip_days', 30) * DAY : 0;
  }
  if (wanted.has('phone')) account.phone = wanted.text('phone');
  if (wanted.has('password')) account.password = wanted.text('password');
  if (wanted.has('first_pay')) account.first_pay = wanted.flag('first_pay');
  for (let left = wanted.int('transfers', 0); left > 0; left--) {
    account.ledger.earn(EntryType.fromGame, 100, '云帆小游戏 → 钱包');
  }
  if (wanted.has('refuse_withdrawal')) refuseNewest(account, wanted.text('refuse_withdrawal'));
  if (wanted.has('banned')) account.banned = wanted.flag('banned');
  if (wanted.flag('end_trial')) world.companions.endTrial(account, Date.now());
  const review = wanted.text('review');
  if (review !== '') {
    const verdict = review === 'approved' ? 1 : 2;
    world.settleReviews(account, verdict);
    world.reviews.settle(account, verdict);
    if (verdict === 1) await world.studio.approve(account);
  }
  return { id: account.id, guid: account.guid, username: account.username, balance: account.ledger.balance };
}

/** Game platforms that give no money back, by their code, with the reason. */
function changeGames(world: World, given: unknown) {
  const failing = isRecord(given) && isRecord(given.failing) ? given.failing : {};
  world.outOfOrder.clear();
  for (const [code, reason] of Object.entries(failing)) world.outOfOrder.set(code, String(reason));
  return { failing };
}

/** Speaks as customer service, or closes a ticket. */
function changeTicket(world: World, given: unknown) {
  const wanted = new Params(isRecord(given) ? given : {});
  const ticket = world.tickets.find(wanted.int('ticket_id'));
  if (!ticket) throw new Error('"ticket_id" must name a ticket');
  const message = wanted.text('message');
  if (message !== '') world.tickets.write(ticket, 2, 1, message);
  if (wanted.flag('close')) ticket.status = 2;
  return { id: ticket.id, status: ticket.status };
}

/** The payment side's own doings: money for an order arrives, its payer gives it up, or channels take no orders. */
function changePayments(world: World, given: unknown) {
  const wanted = new Params(isRecord(given) ? given : {});
  if (wanted.has('refusing')) {
    world.orders.refusing.clear();
    for (const id of wanted.ints('refusing')) world.orders.refusing.add(id);
  }
  const change = (name: string, apply: (order: Order) => void) => {
    if (!wanted.has(name)) return;
    const order = world.orders.find(wanted.text(name));
    if (!order) throw new Error(`"${name}" must be the number of an order`);
    apply(order);
  };
  change('arrived', (order) => world.orders.pay(order));
  change('cancelled', (order) => world.orders.cancel(order));
  return { refusing: [...world.orders.refusing], newest: world.orders.newest?.order_number ?? '' };
}

/** Moves the clock by which requests are judged. */
function changeClock(world: World, given: unknown) {
  const wanted = new Params(isRecord(given) ? given : {});
  world.clockAhead = wanted.has('now') ? wanted.int('now') - Date.now() : 0;
  return { now: Date.now() + world.clockAhead };
}

/** Publishes a version of the client; a foreign one is signed by somebody else. */
function changeRelease(world: World, given: unknown) {
  const wanted = new Params(isRecord(given) ? given : {});
  const signingKey = wanted.flag('foreign') ? randomBytes(32).toString('hex') : world.settings.signingKey;
  world.release = { version: wanted.text('version'), signingKey };
  return { version: world.release.version };
}

/** Repeats the posts until there are so many. */
function repeatPosts({ posts }: World, given: unknown) {
  const count = new Params(isRecord(given) ? given : {}).int('count');
  const own = posts.published();
  for (let at = own.length; at < count; at++) {
    const { id: _, hash: __, ...post } = own[at % own.length]!;
    posts.add({ ...post, pinned: false, add_time: post.add_time - at * 60_000 });
  }
  return { count: posts.published().length };
}

/** Changes to the world that no client may make. */
export const changes: Record<string, (world: World, given: unknown) => object | Promise<object>> = {
  'POST /_control/release': changeRelease,
  'POST /_control/account': changeAccount,
  'POST /_control/ticket': changeTicket,
  'POST /_control/payments': changePayments,
  'POST /_control/posts': repeatPosts,
  'POST /_control/games': changeGames,
  'POST /_control/clock': changeClock,
};
