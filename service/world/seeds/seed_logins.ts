/*
 * Turns two seeded people into accounts with a known phone and password, and gives one of them a
 * past of top-ups, withdrawals, sales and invitations. That past is first collected as events,
 * each a time and a function; seedLogins merges them, sorts them and runs them oldest first.
 * Messages, a support ticket and watched works follow, as they lean on what the events and the
 * seeded world have left. The world must already hold its people, videos, posts and dramas.
 */
import { viewers } from '../../content';
import { EntryType } from '../money/ledger';
import { PRICE_PLANS } from '../money/plans';
import { refuseNewest, withdraw } from '../money/withdrawals';
import type { Account } from '../people/account';
import { MessageType } from '../people/messages';
import { isShort } from '../works/video';
import type { World } from '../world';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Anyone may sign in as these two. */
export const LOGINS = { author: '13800000001', reader: '13800000002', password: 'yunfan123' };

/** One person who has published, sold and invited, and one who has just begun. */
export function seedLogins(world: World, now: number): void {
  const readers = viewers.map((each) => world.person(each.id));
  // The first creator with a video for sale, as salesOf needs something to sell and tellAuthor at
  // least one work to speak of.
  const author = world.creators().find((each) => world.videos.of(each).some((video) => video.price > 0));
  const reader = readers[0];
  // Without such a creator or without any viewer, neither login is set up.
  if (!author || !reader) return;
  author.phone = LOGINS.author;
  author.password = LOGINS.password;
  author.payment = '6200000000001234567|云帆银行|YFB|演示';
  author.first_pay = false;
  author.addVip(4, 3650, now);
  // Both sums are dated before the oldest withdrawal, 26 days ago, so they can be entered ahead of
  // the sorted events. Amounts are in hundredths of a yuan: 435_000 is 4350 yuan.
  author.ledger.earn(EntryType.earnings, 435_000, '视频收益：往期结算', now - 60 * DAY);
  author.ledger.earn(EntryType.earnings, 688_800, '视频收益：上月结算', now - 30 * DAY);
  const past = [
    { time: now - 3 * DAY, happen: () => topUp(world, author, now) },
    ...withdrawalsOf(author, now),
    ...salesOf(world, author, readers, now),
    ...inviteReaders(world, author, readers.slice(5, 17), now),
  ];
  // Each list has its own rhythm of times, so they have to be merged before anything runs. Sales
  // of several videos to one reader share a time and keep their order, because the sort is stable.
  for (const { happen } of past.sort((a, b) => a.time - b.time)) happen();
  // Has to stand before tellAuthor, or it would drop the messages written there.
  world.messages.forget(author);
  // Comes before addTrouble, which gives the author one more video; tellAuthor picks from the
  // author's videos and could otherwise report that one as approved.
  tellAuthor(world, author, readers, now);
  addTrouble(world, author, now);
  fillShelves(world, author, now);

  reader.phone = LOGINS.reader;
  reader.password = LOGINS.password;
  for (const creator of world.creators().slice(0, 6)) reader.follow(creator, true, now - DAY);
}

/** One that arrived and one that is still on its way. They keep their numbers, by which a ticket may name them. */
function topUp({ orders }: World, author: Account, now: number): void {
  const paid = now - 3 * DAY;
  // Paid 40 seconds after it was made. The ticket in addTrouble is dated 15 seconds after, so the
  // question falls into the gap before the money came.
  orders.pay(orders.create(author, 0, 1, 10_000, paid, 'YF8603100582046013'), paid + 40_000);
  orders.create(author, 0, 3, 20_000, now - 2 * HOUR, 'YF8603100591530027');
}

/** Not everything went well at once: a question that was answered, and a video that was refused. */
function addTrouble({ tickets, orders, videos }: World, author: Account, now: number): void {
  // Finds the paid order that topUp made, so the events must have run by now. The number is
  // written in both places and has to match, or the ticket has no order attached.
  const about = orders.of(author).filter((each) => each.order_number === 'YF8603100582046013');
  const description = '充值100元已经付款，钱包余额还没有变化，请帮忙看一下。';
  tickets.settled(author, { category: 1, description, orders: about }, now - 3 * DAY + 15_000, [
    '您好，我是客服小云。您的支付问题已收到，我先核对一下订单。',
    '好的，订单已经关联在上面了。',
    '查到了，这笔款刚刚到账，请刷新钱包看一下。',
    '看到了，谢谢！',
    '不客气！还有问题随时在这里找我。',
  ]);
  // The first short video lends its category, tags, picture and length; an author without one gets
  // no extra video.
  const [last] = videos.of(author).filter(isShort);
  if (!last) return;
  const { category, tags, image, duration } = last;
  const title = '试拍：还没加字幕的版本';
  videos.add({
    author,
    title,
    category,
    tags,
    image,
    duration,
    check: 0,
    price: 0,
    preview_time: 0,
    add_time: now - DAY,
  });
}

/**
 * Days before now, the sum, and the reason if it was turned down. The sum refused 11 days ago is
 * asked for again a day later.
 */
const withdrawn: [days: number, money: number, refusal?: string][] = [
  [26, 200_000],
  [19, 35_000],
  [11, 100_000, '持卡人姓名与开户信息不一致，请核对后重新提交'],
  [10, 100_000],
  [5, 50_000],
  [2, 50_000],
];

function withdrawalsOf(author: Account, now: number): PastEvent[] {
  return withdrawn.map(([days, money, refusal]) => {
    const time = now - days * DAY;
    // Both steps stay in one event: refuseNewest is not told which withdrawal is meant, so no
    // other may come between them.
    const happen = () => {
      withdraw(author, money, true, time);
      if (refusal) refuseNewest(author, refusal, time + 3 * HOUR);
    };
    return { time, happen };
  });
}

/** The ledger is written in the order of time. */
interface PastEvent {
  time: number;
  happen: () => void;
}

function salesOf(world: World, author: Account, readers: Account[], now: number): PastEvent[] {
  return world.videos
    .of(author)
    .filter((each) => each.price > 0)
    .flatMap((video) => {
      // Counted anew, so that the author's orders and counters tell the same story.
      Object.assign(video, { buy_count: 0, all_paid: 0 });
      // The counters above are cleared while the list is built, before any event runs, so the
      // sales start from zero. With 3 readers the purchases lie 15, 10 and 5 hours back.
      return readers.map((buyer, at) => {
        const time = now - (readers.length - at) * 5 * HOUR;
        const happen = () => {
          buyer.ledger.spend(video.price, `购买视频：${video.title}`, time);
          world.sales.record(buyer, video, video.price, time);
        };
        return { time, happen };
      });
    });
}

function inviteReaders({ orders }: World, author: Account, invited: Account[], now: number): PastEvent[] {
  // Both have a plan that brings this level.
  author.recommend_level = 5;
  return invited.flatMap((member, at) => {
    // Set at once for everybody invited, so the tie to the author exists before the orders are
    // paid.
    member.agent = String(author.id);
    // Of twelve invited, those at 0, 3, 6 and 9 go on to buy a plan.
    if (at % 3 !== 0) return [];
    // Position 9 takes the second plan, the others the fourth, so PRICE_PLANS needs at least four
    // entries.
    const plan = PRICE_PLANS[at === 9 ? 1 : 3]!;
    const time = now - (invited.length - at) * 9 * HOUR;
    const happen = () =>
      orders.pay(orders.create(member, plan.id, 9, plan.price, time, `YF86031006${member.id}`), time);
    return { time, happen };
  });
}

/** Somebody who has been here for a while has watched and kept a few things. */
function fillShelves(world: World, person: Account, now: number): void {
  const others = world.videos.published().filter((each) => each.author !== person);
  const [short, long] = [true, false].map((wanted) => others.filter((each) => isShort(each) === wanted));
  long!.slice(0, 30).forEach((film, at) => {
    const time = now - (30 - at) * 9 * HOUR;
    // Every second film brings along the short video at the same position, if there is one, with
    // the same time.
    for (const video of [film, ...(at % 2 === 0 ? short!.slice(at, at + 1) : [])]) {
      person.history.add(video.hash, time);
      // Shorts are all kept, films at every third place: at 2 both are kept, at 4 just the short,
      // at 5 just the film.
      if (at % 3 === 2 || isShort(video)) person.favorites.add(video.hash, time);
    }
  });
  const shelf = world.dramas.shelf(person);
  const dramas = world.dramas.all().filter((each) => each.author !== person);
  dramas.slice(0, 12).forEach((drama, at) => {
    const time = now - (12 - at) * 20 * HOUR;
    shelf.history.add(drama.id, time);
    // Spreads the last episode over the first three, so each of these dramas needs that many.
    shelf.lastEpisode.set(drama.id, drama.episodes[at % 3]!);
    if (at % 2 === 0) shelf.favorites.add(drama.id, time);
    if (at % 3 === 0) shelf.likes.add(drama.id, time);
  });
}

const said = [
  '拍得真好，等下一期！',
  '那束光打上来的时候，我跟着屏住了呼吸。',
  '请问这是在哪里拍的？周末想带家里人去看看。',
  '循环看了三遍，配乐也很舒服[62]',
  '收藏了，照着试了一次，居然成功了。',
];

/** The newest five are still unread. */
function tellAuthor(world: World, author: Account, readers: Account[], now: number): void {
  const works = world.videos.of(author);
  const posts = world.posts.of(author);
  // Undefined if the author has no posts; kinds 2 and 3 then end in the last branch, as a comment
  // on a video.
  const post = (at: number) => posts[at % Math.max(posts.length, 1)];
  readers.slice(0, 24).forEach((from, at) => {
    // Position 0 lies 72 hours back and position 23 only 19 minutes: 3 hours less 23 times 7
    // minutes. With fewer than 24 readers, fewer than five stay unread.
    const about = { from, time: now - (24 - at) * 3 * HOUR + at * 7 * 60_000, read: at < 19 };
    const video = works[at % works.length]!;
    const text = said[at % said.length];
    const kind = at % 6;
    if (kind === 5) {
      const notice = `你发布的视频《${video.title}》已通过审核。`;
      // The undefined stands after the spread so that it replaces the reader: a system message has
      // no sender.
      world.messages.send(author, MessageType.system, { ...about, from: undefined, text: notice });
    } else if (kind === 0) world.messages.send(author, MessageType.followed, about);
    else if (kind === 1) world.messages.send(author, MessageType.videoLiked, { ...about, video });
    else if (kind === 2 && post(at))
      world.messages.send(author, MessageType.postCommented, { ...about, post: post(at), text });
    else if (kind === 3 && post(at)) world.messages.send(author, MessageType.postLiked, { ...about, post: post(at) });
    else world.messages.send(author, MessageType.videoCommented, { ...about, video, text });
  });
}
