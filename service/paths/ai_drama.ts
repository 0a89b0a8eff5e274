import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { pageNumber } from '../world/paging';
import type { Marks } from '../world/people/marks';
import { checkedComment } from '../world/works/comments';
import { type Drama, type Episode, PayMode } from '../world/works/dramas';
import { mark, personRecord } from './records';

const PAGE = 6;
const IN_MODULE = 6;
const MODULES = 2;
const BOARD_STANDS = 300_000;
const seconds = (time: number) => Math.floor(time / 1000);

/** Nothing of it will ever cost anything. */
const isFree = ({ finished, episodes }: Drama) => finished && episodes.every(({ price }) => price === 0);

function dramaRecord({ world, account }: Call, drama: Drama) {
  const shelf = world.dramas.shelf(account);
  const { author } = drama;
  return {
    id: drama.id,
    hash: drama.hash,
    title: drama.title,
    cover: drama.cover,
    cover_h: drama.cover_h,
    intro: drama.intro,
    pay_mode: isFree(drama) ? 0 : drama.pay_mode,
    type: drama.type,
    publish_time: seconds(drama.publish_time),
    last_episode_time: seconds(drama.last_episode_time),
    tags: drama.tags,
    actors: drama.actors,
    badges: drama.badges,
    play_count: drama.play_count,
    total_episodes: drama.total_episodes,
    episode_count: drama.episodes.length,
    finish_status: mark(drama.finished),
    like_count: drama.likes,
    comment_count: drama.comments.count,
    favorite_count: drama.favorites,
    is_like: mark(shelf.likes.has(drama.id)),
    is_favorite: shelf.favorites.has(drama.id),
    author: {
      user_id: author.id,
      user_name: author.username,
      user_avatar: '',
      is_follow: account.follows.has(author.id),
      user_ext_info: personRecord(world, author, account).ext_info,
    },
  };
}

function episodeRecord({ world, account }: Call, drama: Drama, episode: Episode) {
  const isOpen = world.dramas.isOpen(drama, episode, account);
  const isFree = episode.price === 0;
  // What opens only with the whole drama has no price of its own.
  const hasPrice = !isFree && (drama.oldShape || drama.pay_mode !== PayMode.whole);
  return {
    ...episode,
    hash: isOpen ? episode.hash : '',
    price: hasPrice ? episode.price : 0,
    you_price: hasPrice ? world.dramas.offer(drama, episode, account).you_price : 0,
    preview_time: 0,
    ...(drama.oldShape ? { is_buy: isOpen } : { is_free: isFree, is_unlocked: isOpen }),
  };
}

const pageOf = (call: Call, dramas: Drama[], size = PAGE) => {
  const { rows, total, has_more } = pageNumber(dramas, call.params.int('page', 1), size);
  return { list: rows.map((each) => dramaRecord(call, each)), total, has_more };
};

const wanted = ({ world, params }: Call) => world.dramas.get(params.int('drama_id'));

function wantedEpisode(call: Call, drama: Drama): Episode {
  const id = call.params.int('episode_id');
  // A whole drama is bought without naming an episode.
  const episode =
    id > 0 || drama.pay_mode === PayMode.episode
      ? drama.episodes.find((each) => each.id === id)
      : drama.episodes.find((each) => !call.world.dramas.isOpen(drama, each, call.account));
  if (!episode) throw new Refusal(Code.refused, id > 0 ? '该剧集不存在' : '您已解锁该内容');
  return episode;
}

const byHeat = (a: Drama, b: Drama) => b.play_count - a.play_count;
const byNews = (a: Drama, b: Drama) => b.last_episode_time - a.last_episode_time;

function channelModules(call: Call) {
  const { params, world } = call;
  const channel = world.dramas.channels.find((each) => each.id === params.int('channel_id'));
  if (!channel) throw new Refusal(Code.refused, '该频道已下架');
  const { id, name, is_system_default } = channel;
  const page = pageNumber(channel.modules, params.int('page', 1), MODULES);
  const list = page.rows.map((module) => ({
    id: module.id,
    name: module.name,
    module_type: module.module_type,
    type: 'module',
    topic_id: 0,
    total: module.dramas.length,
    dramas: module.dramas.slice(0, IN_MODULE).map((each) => dramaRecord(call, each)),
  }));
  return { channel: { id, name, is_system_default }, list, has_more: page.has_more };
}

function moduleDramas(call: Call) {
  const modules = call.world.dramas.channels.flatMap((each) => each.modules);
  const module = modules.find((each) => each.id === call.params.int('module_id'));
  if (!module) throw new Refusal(Code.refused, '该模块已下架');
  return pageOf(call, module.dramas);
}

function search(call: Call) {
  const keyword = call.params.text('keyword').toLowerCase();
  const tag = call.params.int('tag_id');
  const found = call.world.dramas
    .all()
    .filter(
      ({ title, intro, actors, tags }) =>
        (tag === 0 || tags.some((each) => each.id === tag)) &&
        [title, intro, ...actors, ...tags.map((each) => each.name)].some((each) =>
          each.toLowerCase().includes(keyword),
        ),
    );
  return pageOf(call, found.sort(byHeat));
}

function rank(call: Call) {
  const day = 86_400_000;
  const score: Record<string, (drama: Drama) => number> = {
    hot: (drama) => drama.play_count,
    recommend: (drama) => drama.favorites * 3 + drama.likes,
    // As many in three days as in any three since it came out.
    rising: (drama) => Math.round((3 * drama.play_count) / Math.max(3, (call.now - drama.publish_time) / day)),
  };
  const type = call.params.text('type');
  const scoreOf = score[type] ?? score.hot!;
  const { boards } = call.world.dramas;
  let board = boards.get(type);
  if (!board || call.now - board.since >= BOARD_STANDS) {
    const places = call.world.dramas.all().map((drama) => ({ drama, score: scoreOf(drama) }));
    board = { since: call.now, places: places.sort((a, b) => b.score - a.score) };
    boards.set(type, board);
  }
  return {
    list: board.places.map(({ drama, score }, at) => ({ drama: dramaRecord(call, drama), rank: at + 1, score })),
  };
}

function detail(call: Call) {
  const { world, account } = call;
  const drama = wanted(call);
  const shelf = world.dramas.shelf(account);
  const last = shelf.lastEpisode.get(drama.id);
  const isWhole = drama.pay_mode === PayMode.whole;
  const first = drama.episodes[0];
  return {
    drama: dramaRecord(call, drama),
    episodes: drama.episodes.map((each) => episodeRecord(call, drama, each)),
    ...(last && { history: { episode_no: last.episode_no, episode_id: last.id, progress_sec: 0 } }),
    whole_price: drama.whole_price,
    whole_you_price: isWhole && first ? world.dramas.offer(drama, first, account).you_price : drama.whole_price,
    is_whole_bought: shelf.wholes.has(drama.id),
  };
}

function play(call: Call) {
  const { world, account } = call;
  const drama = wanted(call);
  const episode = wantedEpisode(call, drama);
  const isOpen = world.dramas.isOpen(drama, episode, account);
  if (isOpen) {
    const shelf = world.dramas.shelf(account);
    shelf.history.add(drama.id);
    shelf.lastEpisode.set(drama.id, episode);
    drama.play_count += 1;
  }
  return { episode: episodeRecord(call, drama, episode), locked: !isOpen, hash: isOpen ? episode.hash : '' };
}

function buyInfo(call: Call) {
  const { world, account } = call;
  const drama = wanted(call);
  const episode = wantedEpisode(call, drama);
  const { price, you_price, unlocks } = world.dramas.offer(drama, episode, account);
  return {
    mode: drama.pay_mode,
    episode: episodeRecord(call, drama, episode),
    price,
    you_price,
    balance: account.ledger.balance,
    balance_enough: account.ledger.balance >= you_price,
    unlock_episode_count: unlocks,
    you_discount: price > 0 ? you_price / price : 1,
  };
}

const setMark = (name: 'likes' | 'favorites', on: boolean) => (call: Call) => {
  const drama = wanted(call);
  const marks = call.world.dramas.shelf(call.account)[name];
  if (on ? marks.add(drama.id) : marks.remove(drama.id)) drama[name] += on ? 1 : -1;
  return name === 'likes'
    ? { like_count: drama.likes, is_like: on }
    : { favorite_count: drama.favorites, is_favorite: on };
};

function commentPage(call: Call) {
  const { comments, last_id } = wanted(call).comments.page(call.params.int('last_id'), call.account);
  return { comments: comments.map((each) => ({ ...each, add_time: seconds(each.add_time) })), last_id };
}

const shelfPage = (call: Call, marks: Marks<number>, extra: (drama: Drama, time: number) => object) => {
  const { rows, total, has_more } = pageNumber(marks.newestFirst(), call.params.int('page', 1), PAGE);
  const list = rows.map(({ key, time }) => {
    const drama = call.world.dramas.get(key);
    return { drama: dramaRecord(call, drama), ...extra(drama, time) };
  });
  return { list, total, has_more };
};

function removeHistory({ world, account, params }: Call) {
  const { history, lastEpisode } = world.dramas.shelf(account);
  const ids = params.flag('all') ? history.newestFirst().map((each) => each.key) : params.ints('drama_ids');
  for (const id of ids) {
    history.remove(id);
    lastEpisode.delete(id);
  }
  return {};
}

export const aiDrama: Handlers = {
  '/ai_drama/channel/list': ({ world }) => ({
    list: world.dramas.channels.map(({ id, name, is_system_default }) => ({ id, name, is_system_default })),
  }),
  '/ai_drama/channel/modules': channelModules,
  '/ai_drama/module/dramas': moduleDramas,
  '/ai_drama/banner/list': (call) => ({
    list: call.world.dramas
      .all()
      .filter((_, at) => at % 2 === 0)
      .slice(0, 10)
      .map((each, at) => {
        const { id, title, cover, tags, author } = dramaRecord(call, each);
        // Some entries come without their tags, which clients then ask for.
        return { drama_id: id, title, cover, author, ...(at % 3 !== 2 && { tags }) };
      }),
  }),
  '/ai_drama/type/list': ({ world }) => {
    const types = new Map(world.dramas.all().map(({ type }) => [type.id, type]));
    return { list: [...types.values()] };
  },
  '/ai_drama/tag/list': ({ world }) => ({ list: world.dramas.tags }),
  '/ai_drama/drama/list': (call) => {
    const tag = call.params.int('tag_id');
    const dramas = call.world.dramas.all().filter((each) => tag === 0 || each.tags.some(({ id }) => id === tag));
    return pageOf(call, dramas.sort(call.params.text('sort') === 'hot' ? byHeat : byNews));
  },
  '/ai_drama/search': search,
  '/ai_drama/new': (call) => pageOf(call, call.world.dramas.all().sort(byNews)),
  '/ai_drama/rank': rank,
  '/ai_drama/detail': detail,
  '/ai_drama/play': play,
  '/ai_drama/buy/info': buyInfo,
  '/ai_drama/buy': (call) => {
    const { account, params, world, now } = call;
    const drama = wanted(call);
    const episode = wantedEpisode(call, drama);
    const { name, share } = world.dramas.buy(drama, episode, account, params.int('you_price', -1), now);
    world.messages.sendSale(drama.author, name, share);
    return {};
  },
  '/ai_drama/like': setMark('likes', true),
  '/ai_drama/unlike': setMark('likes', false),
  '/ai_drama/favorite': setMark('favorites', true),
  '/ai_drama/unfavorite': setMark('favorites', false),
  '/ai_drama/comment/list': commentPage,
  '/ai_drama/comment/add': (call) => {
    const { account, params, world } = call;
    const content = checkedComment(params.text('content'));
    const { id } = wanted(call).comments.add(world.nextId(), account, content, { verify: 0 });
    world.reviews.soon(account);
    return { id };
  },
  '/ai_drama/my/like_list': (call) => shelfPage(call, call.world.dramas.shelf(call.account).likes, () => ({})),
  '/ai_drama/my/favorite_list': (call) => shelfPage(call, call.world.dramas.shelf(call.account).favorites, () => ({})),
  '/ai_drama/my/history': (call) => {
    const shelf = call.world.dramas.shelf(call.account);
    return shelfPage(call, shelf.history, ({ id }, time) => ({
      episode_no: shelf.lastEpisode.get(id)?.episode_no ?? 1,
      update_time: time,
    }));
  },
  '/ai_drama/my/history_remove': removeHistory,
  '/ai_drama/my/paid_list': (call) => {
    const shelf = call.world.dramas.shelf(call.account);
    return shelfPage(call, shelf.paid, (drama, time) => ({
      bought_episode_count: drama.episodes.filter((each) => shelf.episodes.has(each.id)).length,
      is_whole_bought: shelf.wholes.has(drama.id),
      last_pay_time: time,
    }));
  },
  '/ai_drama/user/list': (call) => {
    const { params, world } = call;
    return pageOf(call, world.dramas.of(world.person(params.int('user_id'))));
  },
};
