/*
 * Answers the requests about videos: feed, rankings, search, purchases, sales and publishing. A
 * handler takes the caller's account, parameters, world and time from its Call, narrows a list
 * from the world, orders it, and hands one page to rows, which turns videos into records as this
 * account sees them. What it finds wrong itself it throws as a Refusal before it changes anything.
 * Between requests, the account keeps the position in the feed, its purchases and the uploads that
 * wait to be published.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { pageAt, pageBelow } from '../world/paging';
import { isPublished, isShort, SHORT, type Video } from '../world/works/video';
import { videoRecord, viewerRecord } from './records';

const PAGE = 20;
const BATCH = 12;
const DAY = 86_400_000;

const rows = ({ world, account }: Call, videos: Video[]) => videos.map((each) => videoRecord(world, each, account));

/** Clients name all long videos -2, all short ones -1. */
const ofCategory = ({ world, params }: Call): Video[] => {
  // SHORT gives the short videos and a positive number one category of the long ones. Whatever is
  // left, such as -2 or 0, gives the long ones of all categories.
  const category = params.int('category');
  const all = world.videos.published();
  if (category === SHORT) return all.filter(isShort);
  const long = all.filter((each) => !isShort(each));
  return category > 0 ? long.filter((each) => each.category === category) : long;
};

/** A batch of the endless feed: it goes on where this account's last one ended. */
function feed(call: Call) {
  const { account, params } = call;
  // Each pair of category and flag has a position of its own, so switching between two feeds loses
  // the place in neither. The flag does not change which videos are chosen.
  const key = `${params.int('category')} ${params.flag('recommend')}`;
  const videos = ofCategory(call);
  const seen = account.feedPositions.get(key) ?? 0;
  // Capped so that a batch holds no video twice. Without videos the size is 0, and the modulo
  // below is not reached.
  const size = Math.min(BATCH, videos.length);
  // Wraps around at the end: with 30 videos and 24 seen, the batch takes places 24 to 29 and then
  // 0 to 5.
  const batch = Array.from({ length: size }, (_, at) => videos[(seen + at) % videos.length]!);
  // Grows without wrapping, here from 24 to 36; the next batch starts at 36 % 30 = 6. The position
  // comes from the account, not from a last_id in the request.
  account.feedPositions.set(key, seen + size);
  return { list: rows(call, batch), last_id: seen + size };
}

/**
 * Makes a handler out of a score. Scores are computed once per video, before sorting, with the
 * same `now` for all. Equal scores keep the order of the published list, since the sort is stable.
 * The answer ends at 50 and has no further pages.
 */
const ranking = (score: (video: Video, now: number) => number) => (call: Call) => {
  const scored = ofCategory(call).map((video) => ({ video, score: score(video, call.now) }));
  scored.sort((a, b) => b.score - a.score);
  return {
    list: rows(
      call,
      scored.slice(0, 50).map(({ video }) => video),
    ),
  };
};

/**
 * In days, but at least 1, or a fresh video would win with few plays: 300 plays in 6 hours count
 * as 300 a day, not 1200, and 300 plays in 3 days as 100.
 */
const age = (video: Video, now: number) => Math.max(1, (now - video.add_time) / DAY);

/**
 * Larger numbers come first. A name that is not here leaves the order of the published list.
 */
const SORTS: Record<string, (a: Video, b: Video) => number> = {
  hot: (a, b) => b.likes + b.favorites - a.likes - a.favorites,
  play: (a, b) => b.played - a.played,
  new: (a, b) => b.add_time - a.add_time,
  like: (a, b) => b.likes - a.likes,
  favorite: (a, b) => b.favorites - a.favorites,
};

function search(call: Call) {
  const { params, world } = call;
  const keyword = params.text('keyword').toLowerCase();
  // "tag: 海" searches for the tag 海. A bare "tag:" leaves this empty and is searched as ordinary
  // text.
  const tag = keyword.startsWith('tag:') ? keyword.slice(4).trim() : '';
  // A tag must match as a whole, a keyword just as a part of the title, the author's name or a
  // tag. An empty keyword is part of any text, so it finds everything.
  const matches = ({ title, tags, author }: Video) => {
    if (tag) return tags.some((each) => each.toLowerCase() === tag);
    return [title, author.username, ...tags].some((each) => each.toLowerCase().includes(keyword));
  };
  // `!==` between two booleans: with `long` set it keeps the long videos, without it the short
  // ones. The other lists here use the same test.
  const found = world.videos.published().filter((each) => isShort(each) !== params.flag('long') && matches(each));
  const order = SORTS[params.text('sort')];
  if (order) found.sort(order);
  // Pages by place rather than by id, because the chosen order need not follow the ids. A limit of
  // 0 means PAGE.
  const page = pageAt(found, params.int('last_id'), params.int('limit') || PAGE);
  return { list: rows(call, page.rows), last_id: page.last_id };
}

/**
 * Continues by video id, so callers pass the list newest first. `name` is the field under which
 * the client looks for the rows.
 */
const listOf = (call: Call, videos: Video[], name = 'list') => {
  const page = pageBelow(videos, call.params.int('last_id'), PAGE, (each) => each.id);
  return { [name]: rows(call, page.rows), last_id: page.last_id };
};

/**
 * Sorts in place; callers pass arrays that a filter has just made, so no list of the world is
 * reordered.
 */
const newestFirst = (videos: Video[]) => videos.sort((a, b) => b.id - a.id);

function buy({ account, params, world, now }: Call) {
  const video = world.videos.get(params.text('hash'));
  // Authors count as owners of their own videos.
  if (account === video.author || account.purchases.has(video.hash)) {
    throw new Refusal(Code.alreadyBought, '您已购买过该视频');
  }
  if (video.price === 0) throw new Refusal(Code.failed, '该视频免费，无需购买');
  // The seller is told of the share, not of the price. The message follows the sale, so none goes
  // out if the sale throws.
  const share = world.sales.sell(account, video, now);
  world.messages.sendSale(video.author, `视频《${video.title}》`, share, { video });
  return {};
}

function bought(call: Call) {
  const { account, params, world } = call;
  const sales = world.sales.boughtBy(account).filter((each) => isShort(each.video) !== params.flag('long'));
  // Pages by the id of the sale, not of the video.
  const page = pageBelow(sales, params.int('last_id'), PAGE, (each) => each.id);
  const records = page.rows.map(({ id, price, time, video }) => ({
    id,
    pay_price: price,
    pay_time: time,
    user_id: account.id,
    video_id: video.id,
    video: videoRecord(world, video, account),
  }));
  return { records, last_id: page.last_id };
}

function soldOrders({ account, params, world }: Call) {
  const videoId = params.int('video_id');
  // A video_id of 0 stands for the sales of all videos.
  const sales = world.sales.soldBy(account).filter((each) => videoId === 0 || each.video.id === videoId);
  const page = pageBelow(sales, params.int('last_id'), PAGE, (each) => each.id);
  // Seen from the seller: `price` is the share received and `user_id` the buyer. Time 1000 and id
  // 7 give the order number SP10007.
  const records = page.rows.map(({ id, share, time, video, buyer }) => ({
    id,
    create_time: time,
    description: video.title,
    price: share,
    order_number: `SP${time}${id}`,
    pay_time: time,
    price_plan: 0,
    user_id: buyer.id,
  }));
  return { records, last_id: page.last_id };
}

/**
 * Other lengths fall back to 30 seconds, so 45 becomes 30.
 */
const PREVIEWS = [10, 30, 60, 120];

function publish({ account, params, world, now }: Call) {
  const title = params.text('title');
  const isLong = params.int('category') !== SHORT;
  const price = params.int('price');
  // Spreading counts code points, so an emoji of two UTF-16 units is one character. Trimming
  // serves the check alone; the title is stored as sent.
  if (title.trim() === '' || [...title].length > 255) throw new Refusal(Code.wrongParameter, '标题长度须为1到255个字');
  if (price < 0 || price > 1_000_000) throw new Refusal(Code.wrongParameter, '价格有误');
  const md5 = params.text('md5');
  const file = account.uploads.get(md5);
  if (!file) throw new Refusal(Code.wrongParameter, '视频文件不存在，请重新上传');
  // A long video with a price of 5 needs can_upload_paid_long.
  const right = `can_upload_${price > 0 ? 'paid' : 'free'}_${isLong ? 'long' : 'short'}` as const;
  // Comes before the upload is taken away: if the right is refused, the file stays for another
  // try.
  world.rights.use(account, right, now);
  // One upload makes one video; publishing the same md5 again needs a new upload.
  account.uploads.delete(md5);
  const preview = params.int('preview_time');
  const added = world.videos.add({
    title,
    author: account,
    tags: params.texts('tags').slice(0, 20),
    category: isLong ? 0 : SHORT,
    price,
    preview_time: PREVIEWS.includes(preview) ? preview : 30,
    add_time: now,
  });
  world.studio.prepare(added, file);
  return {};
}

export const video: Handlers = {
  '/video/list': feed,
  '/video/top_24h': ranking((each, now) => each.played / age(each, now)),
  '/video/top': ranking((each) => each.played),
  '/video/top_like': ranking((each) => each.likes),
  '/video/follow': (call) => {
    const { account, world, params } = call;
    const followed = world.videos
      .published()
      .filter((each) => account.follows.has(each.author.id) && isShort(each) !== params.flag('long'));
    return listOf(call, newestFirst(followed));
  },
  '/video/info': ({ account, params, world }) => ({
    video: videoRecord(world, world.videos.get(params.text('hash')), account),
  }),
  '/video/ext_info': ({ account, params, world }) => ({
    ext_info: viewerRecord(world, world.videos.get(params.text('hash')), account),
  }),
  '/video/buy': buy,
  '/video/buy_list': bought,
  '/video/my': (call) => {
    // Not limited to published videos, unlike the list that others see under /video/user.
    const mine = call.world.videos.of(call.account).filter((each) => isShort(each) !== call.params.flag('long'));
    return listOf(call, newestFirst(mine));
  },
  '/video/my_paid_list': (call) => {
    const mine = call.world.videos.of(call.account).filter((each) => each.price > 0);
    return listOf(call, newestFirst(mine), 'records');
  },
  '/video/my_paid_order_list': soldOrders,
  '/video/user': (call) => {
    const { world, params } = call;
    const works = world.videos
      .of(world.person(params.int('user_id')))
      .filter((each) => isPublished(each) && isShort(each) !== params.flag('long'));
    return listOf(call, newestFirst(works));
  },
  '/video/search': search,
  '/video/add': publish,
};
