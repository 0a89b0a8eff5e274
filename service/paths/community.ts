import { type Call, type Handlers, Whole } from '../call';
import { Code } from '../codes';
import { coverFor } from '../content';
import { Refusal } from '../refusal';
import { isRecord } from '../wire/body';
import { EntryType } from '../world/money/ledger';
import { shareOf } from '../world/money/sales';
import { pageAt, pageBelow } from '../world/paging';
import { MessageType } from '../world/people/messages';
import { BOARDS, Board } from '../world/works/boards';
import { checkedComment } from '../world/works/comments';
import type { Post, PostMedia } from '../world/works/posts';
import { mayRead, postRecord } from './records';

const PAGE = 15;
const PAID = 2;
const FREE = 1;

const boards = Object.freeze(new Whole({ code: 1, error: '', data: {}, list: BOARDS }));

const rows = ({ world, account }: Call, posts: Post[]) => posts.map((each) => postRecord(world, each, account));

const listOf = (call: Call, posts: Post[]) => {
  const page = pageAt(posts, call.params.int('last_id'), PAGE);
  return { list: rows(call, page.rows), last_id: page.last_id };
};

const heat = (post: Post) => post.likes + post.comments.count * 3 + post.rewards * 5;
const hottest = (posts: Post[]) => [...posts].sort((a, b) => heat(b) - heat(a));

function boardList(call: Call) {
  const { params, world } = call;
  const category = params.int('category');
  const charge = params.int('charge_type');
  const all = world.posts.published();
  const posts = all.filter((each) => {
    if (category === Board.novels) {
      return each.novel && (charge === PAID ? each.price > 0 : charge === FREE ? each.price === 0 : true);
    }
    if (each.novel) return false;
    return category === Board.recommended || category === Board.newest || each.category === category;
  });
  if (category !== Board.recommended) return { ...listOf(call, posts), top_list: [] };
  const list = listOf(call, world.posts.recommended(posts.filter((each) => !each.pinned)));
  return {
    ...list,
    top_list:
      params.int('last_id') > 0
        ? []
        : rows(
            call,
            posts.filter((each) => each.pinned),
          ),
  };
}

/** How a text begins, as a name for it. */
function beginning(text: string): string {
  const [line = ''] = text.split('\n');
  return line.length > 24 ? `${line.slice(0, 23).replace(/[，。、：；]$/, '')}…` : line.replace(/。$/, '');
}

function activity(call: Call) {
  const { params, world } = call;
  const page = pageBelow(world.posts.activity(), params.int('last_id'), PAGE, (each) => each.id);
  const list = page.rows.map(({ actor, post, text, time }) => ({
    actor_user_id: actor.id,
    actor_avatar: '',
    actor_name: actor.username,
    occurred_at: time,
    event_type: text === '' ? 'like' : 'comment',
    comment_excerpt: text.slice(0, 60),
    content_type: post.novel ? 'novel' : post.video_url ? 'video' : 'other',
    title: post.title || beginning(post.content),
    post_id: post.id,
  }));
  return { list, last_id: page.last_id };
}

const RANKS: Record<string, (post: Post) => number> = {
  like: (post) => post.likes,
  comment: (post) => post.comments.count,
  reward: (post) => post.rewards,
};

function rank(call: Call) {
  const score = RANKS[call.params.text('type')] ?? RANKS.like!;
  const best = [...call.world.posts.published()].sort((a, b) => score(b) - score(a)).slice(0, 50);
  const list = rows(call, best).map((row, at) => ({ ...row, rank: at + 1, rank_score: score(best[at]!) }));
  return { list };
}

function search(call: Call) {
  const keyword = call.params.text('keyword').toLowerCase();
  const found = call.world.posts
    .published()
    .filter(({ title, content, tags, author, novel }) =>
      [title, content, author.username, novel?.book_title ?? '', ...tags].some((each) =>
        each.toLowerCase().includes(keyword),
      ),
    );
  return listOf(call, call.params.text('sort') === 'hot' ? hottest(found) : found);
}

const wanted = ({ params, world }: Call, key = 'hash') =>
  world.posts.get(params.has('post_id') ? params.int('post_id') : params.text(key));

function open(call: Call) {
  const post = wanted(call);
  if (post.verify !== 1 && post.author !== call.account) throw new Refusal(Code.postGone, '帖子不存在或已删除');
  return { post: postRecord(call.world, post, call.account) };
}

/** Whoever reads a post asks for its comments, also where its record is known already. */
function talk(call: Call) {
  const post = wanted(call, 'post_hash');
  const last = call.params.int('last_id');
  if (last === 0) call.world.posts.read(post, call.account);
  return post.comments.page(last);
}

function buy(call: Call) {
  const { account, world, now } = call;
  const post = wanted(call);
  if (mayRead(post, account)) throw new Refusal(Code.alreadyBought, '您已解锁全文');
  const name = post.novel?.book_title ?? post.title;
  account.ledger.spend(post.price, `解锁小说：${name}`, now);
  account.purchases.add(post.hash, now);
  const share = shareOf(post.price);
  post.author.ledger.earn(EntryType.earnings, share, `小说收益：${name}`, now);
  world.messages.sendSale(post.author, `小说《${name}》`, share, { post });
  return {};
}

const setLike = (isOn: boolean) => (call: Call) => {
  const { account, world } = call;
  const post = wanted(call);
  if (account.likes.has(post.hash) === isOn) return {};
  if (isOn) {
    account.likes.add(post.hash);
    world.posts.note(account, post, '');
  } else {
    account.likes.remove(post.hash);
    world.posts.forgetLike(account, post);
  }
  post.likes += isOn ? 1 : -1;
  world.messages.sendMark(post.author, MessageType.postLiked, { from: account, post }, isOn);
  return {};
};

function comment(call: Call) {
  const { account, world } = call;
  const post = wanted(call, 'post_hash');
  world.posts.comment(post, account, checkedComment(call.params.text('content')));
  world.reviews.soon(account);
  return {};
}

function reward(call: Call) {
  const { account, params, world, now } = call;
  const post = wanted(call);
  const amount = params.int('amount');
  if (post.author === account) throw new Refusal(Code.failed, '不能打赏自己的帖子');
  if (amount < 100) throw new Refusal(Code.rewardTooSmall, '打赏金额不能小于1元');
  account.ledger.spend(amount, `打赏：${post.author.username}`, now);
  post.author.ledger.earn(EntryType.earnings, amount, `收到打赏：${account.username}`, now);
  world.posts.reward(post, account, amount);
  return { message: '打赏成功' };
}

const isFilm = (media: PostMedia): media is Record<string, unknown> =>
  typeof media !== 'string' && media.format === 'video';

/** The films of the composer's, which were uploaded before. */
function uploadedFilms({ account }: Call, media: PostMedia[]): [hash: string, file: string][] {
  const hashes = media.flatMap((each) => (isFilm(each) ? String(each.name) : []));
  return hashes.map((hash) => {
    const file = account.uploads.get(hash);
    if (!file) throw new Refusal(Code.wrongParameter, '视频文件不存在，请重新上传');
    return [hash, file];
  });
}

/** Keeps what the composer sends of a picture or video, and nothing else. */
function cleanMedia(value: unknown): PostMedia[] {
  if (typeof value === 'string') return [value];
  if (!isRecord(value)) return [];
  const keys = ['name', 'format', 'path', 'url', 'image'];
  const kept = keys.filter((key) => typeof value[key] === 'string').map((key) => [key, value[key]]);
  return kept.length > 0 ? [Object.fromEntries(kept)] : [];
}

function publish(call: Call) {
  const { account, params, world, now } = call;
  const content = params.text('content');
  const media = params.list('media').flatMap(cleanMedia);
  const category = params.int('category');
  const title = [...params.text('title')].slice(0, 255).join('');
  if (content === '' && media.length === 0) throw new Refusal(Code.wrongParameter, '说点什么再发布吧');
  if (category === Board.novels && title === '') throw new Refusal(Code.wrongParameter, '请输入小说标题');
  if (content.length > 10_000 || media.length > 20) throw new Refusal(Code.wrongParameter, '内容过长');
  if (!BOARDS.some((each) => each.id === category)) throw new Refusal(Code.wrongParameter, '请选择版块');
  const films = uploadedFilms(call, media);
  world.rights.use(account, 'can_post', now);
  for (const [hash, file] of films) {
    account.uploads.delete(hash);
    world.studio.show(hash, file);
  }
  const offered = world.posts.tags();
  const tags = params.ints('tag_ids').flatMap((id) => offered.find((each) => each.id === id)?.tag_name ?? []);
  world.posts.submit({
    author: account,
    content,
    category,
    media: media.map((each) => (isFilm(each) ? { ...each, image: coverFor(String(each.name)) } : each)),
    tags,
    title,
  });
  world.reviews.soon(account);
  return {};
}

export const community: Handlers = {
  '/community/category': () => boards,
  '/community/tags': ({ world }) => ({ list: world.posts.tags() }),
  '/community/list': boardList,
  '/community/list_hot': (call) => ({ list: rows(call, hottest(call.world.posts.published()).slice(0, 30)) }),
  '/community/list_follow': (call) => {
    const { follows } = call.account;
    return {
      ...listOf(
        call,
        call.world.posts.published().filter((each) => follows.has(each.author.id)),
      ),
      top_list: [],
    };
  },
  '/community/list_user': (call) => {
    const person = call.world.person(call.params.int('user_id'));
    return listOf(
      call,
      call.world.posts.of(person).filter((each) => each.verify === 1),
    );
  },
  '/community/my_list': (call) => listOf(call, call.world.posts.of(call.account)),
  '/community/activity': activity,
  '/community/discover': (call) => {
    const seen = new Set(call.params.ints('exclude_ids'));
    const fresh = call.world.posts.published().filter((each) => !seen.has(each.id));
    return { list: rows(call, call.world.posts.recommended(fresh).slice(0, PAGE)) };
  },
  '/community/rank': rank,
  '/community/search': search,
  '/community/get': open,
  '/community/buy': buy,
  '/community/like': setLike(true),
  '/community/unlike': setLike(false),
  '/community/comment_get': talk,
  '/community/comment_add': comment,
  '/community/add': publish,
  '/community/reward': reward,
};
