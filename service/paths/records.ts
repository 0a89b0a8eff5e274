/*
 * Turns accounts, videos and posts into the records that the other handlers send. Each record is
 * built for a viewer, whose follows, likes and purchases set the marks and decide how much is
 * shown. Person, video and post records share the same author counters, so those figures agree
 * wherever a person appears. Nothing here changes the world.
 */
import { avatarOf } from '../content';
import type { Account, Review } from '../world/people/account';
import type { Post } from '../world/works/posts';
import { isPublished, isShort, priceFor, type Video } from '../world/works/video';
import type { World } from '../world/world';

/** Viewer marks travel as numbers: clients read `true` as no. */
export const mark = (value: boolean): 0 | 1 => (value ? 1 : 0);

/**
 * Videos count only when published, while likes also cover posts and dramas. Follows and fans add
 * a stored earlier number to the live set: 1000 earlier fans and 5 in the set give 1005.
 */
const counters = (world: World, person: Account, viewer: Account) => {
  const works = world.videos.of(person).filter(isPublished);
  const liked = [...works, ...world.posts.of(person), ...world.dramas.of(person)];
  return {
    long_video_count: works.filter((each) => !isShort(each)).length,
    short_video_count: works.filter(isShort).length,
    like_count: liked.reduce((sum, each) => sum + each.likes, 0),
    follow: person.earlier.follows + person.follows.size,
    fans: person.earlier.fans + person.fans.size,
    is_follow: mark(viewer.follows.has(person.id)),
  };
};

/**
 * `lastWork` is in milliseconds and goes out in whole seconds, rounded down: 61999 becomes 61.
 */
export const personRecord = (world: World, person: Account, viewer: Account) => ({
  id: person.id,
  username: person.username,
  avatar: '',
  vip_level: person.vip_level,
  vip_time: person.vip_time,
  last_update_time: Math.floor(person.lastWork / 1000),
  ext_info: counters(world, person, viewer),
});

const reviewItem = (review: Review) => ({ value: review.value, status: review.status });

/** What only the account's owner may see. */
export function ownRecord(world: World, account: Account, now: number) {
  const { username, avatar } = account.reviews;
  const picture = `${avatarOf(account.id)}.f1d`;
  // The account's own avatar wins; otherwise the picture named after its id counts, if the
  // delivery has it. An empty text means there is none.
  const approved = account.avatar || (world.delivery.pictures.has(picture) ? picture : '');
  // A username review shows whatever its status, an avatar review only while its status is 0.
  // Pending and approved avatars have separate keys, so both can appear at once.
  const reviews = {
    ...(username && { username: reviewItem(username) }),
    ...(avatar?.status === 0 && { avatar_pending: reviewItem(avatar) }),
    ...(approved !== '' && { avatar_approved: { value: approved, status: 1 } }),
  };
  // The public record is spread first because `last_update_time` below must replace its value: the
  // owner gets the present time, not that of the last work. An empty review object is left out
  // altogether.
  return {
    ...personRecord(world, account, account),
    guid: account.guid,
    phone: account.phone,
    balance: account.ledger.balance,
    withdrawable_balance: account.ledger.withdrawable,
    locked_balance: account.ledger.locked,
    last_update_time: Math.floor(now / 1000),
    register_time: account.register_time,
    payment: account.payment,
    first_pay: account.first_pay,
    ...(Object.keys(reviews).length > 0 && { profile_review: reviews }),
  };
}

/**
 * Authors count as buyers of their own videos, so `is_buy` is 1 for them without a purchase.
 * Follows are looked up by author id, likes, favorites and purchases by video hash.
 */
export const viewerRecord = (world: World, video: Video, viewer: Account) => ({
  user_id: video.author.id,
  user_name: video.author.username,
  tags: video.tags,
  is_follow: mark(viewer.follows.has(video.author.id)),
  is_like: mark(viewer.likes.has(video.hash)),
  is_favorites: mark(viewer.favorites.has(video.hash)),
  is_buy: mark(viewer === video.author || viewer.purchases.has(video.hash)),
  you_price: priceFor(viewer, video.price),
  like_count: video.likes,
  favorites_count: video.favorites,
  comment_count: video.comments.count,
  user_ext_info: counters(world, video.author, viewer),
});

/**
 * Only the author sees the real `all_paid`; everyone else gets 0.
 */
export const videoRecord = (world: World, video: Video, viewer: Account) => ({
  id: video.id,
  hash: video.hash,
  title: video.title,
  image: video.image,
  duration: video.duration,
  played: video.played,
  add_time: video.add_time,
  price: video.price,
  preview_time: video.preview_time,
  check: video.check,
  category: video.category,
  all_paid: viewer === video.author ? video.all_paid : 0,
  buy_count: video.buy_count,
  ext_info: viewerRecord(world, video, viewer),
});

/** A locked text shows its beginning. */
const TEASER = 120;
/**
 * The presence of `novel` alone makes a post a novel, whatever its media or price.
 */
const isNovel = (post: Post) => post.novel !== undefined;

export const mayRead = (post: Post, viewer: Account) =>
  post.price === 0 || viewer === post.author || viewer.purchases.has(post.hash);

export function postRecord(world: World, post: Post, viewer: Account) {
  // One decision drives both the text and `content_locked`, so they cannot disagree. A locked text
  // of 500 characters is cut to its first 120, and an open one goes out whole.
  const isOpen = mayRead(post, viewer);
  return {
    id: post.id,
    hash: post.hash,
    user_id: post.author.id,
    user_name: post.author.username,
    title: post.title,
    content: isOpen ? post.content : post.content.slice(0, TEASER),
    add_time: post.add_time,
    verify: post.verify,
    status: 0,
    category: post.category,
    post_type: isNovel(post) ? 1 : 0,
    content_type: isNovel(post) ? 'novel' : post.media.length > 0 ? 'image' : 'normal',
    media: post.media,
    video_url: post.video_url,
    video_cover: post.video_cover,
    country: post.country,
    province: post.province,
    view_count: post.views,
    tags: post.tags,
    ...(isNovel(post) && {
      novel: post.novel,
      is_paid: post.price > 0,
      unlock_price: post.price,
      content_locked: !isOpen,
    }),
    ext_info: {
      user_id: post.author.id,
      user_name: post.author.username,
      user_avatar: '',
      is_follow: mark(viewer.follows.has(post.author.id)),
      is_like: mark(viewer.likes.has(post.hash)),
      like_count: post.likes,
      comment_count: post.comments.count,
      reward_count: post.rewards,
      view_count: post.views,
      tags: post.tags,
      user_ext_info: counters(world, post.author, viewer),
    },
  };
}
