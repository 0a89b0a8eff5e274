/*
 * Fills an empty world from the content seeds, in an order where each step finds what it refers
 * to. People are admitted first, because videos, posts, dramas and comments look up their authors
 * by id; the activity feed is read from the comments under posts; the two logins come last and
 * build on all of it. Seed ages are minutes before one shared now, so an age of 1440 means a day
 * ago.
 */
import type * as Seeds from '../../content';
import {
  creators,
  dramaChannels,
  dramas,
  dramaTags,
  longVideos,
  novels,
  shortVideos,
  threads,
  viewers,
} from '../../content';
import { fraction } from '../../content/seeded';
import { shareOf } from '../money/sales';
import { Account } from '../people/account';
import { MessageType } from '../people/messages';
import type { Comments } from '../works/comments';
import type { World } from '../world';
import { seedCompanions } from './seed_companions';
import { seedLogins } from './seed_logins';

const MINUTE = 60_000;
const YEAR = 365 * 24 * 60 * MINUTE;

/** Fills a new world. Times count back from now, so that today is always today. */
export function seedWorld(world: World): void {
  const now = Date.now();
  const people = [...creators, ...viewers].map((person) => makePerson(world, person, now));
  for (const person of people) world.admit(person);
  makeFriends(people, now);
  for (const video of [...longVideos, ...shortVideos]) addVideo(world, video, now);
  for (const post of [...threads, ...novels]) addPost(world, post, now);
  tellActivity(world);
  addDramas(world, now);
  seedCompanions(world.companions, now);
  // Viewers get the gift, creators do not. It is dated a year back so that it stands in the ledger
  // before the purchases that seedLogins makes.
  for (const { id } of viewers) giveWelcome(world.person(id), now - YEAR);
  seedLogins(world, now);
}

function makePerson(world: World, seed: Seeds.Creator, now: number): Account {
  const person = new Account(seed.id, seed.name, now - seed.age * MINUTE, world.nextId, world.guidOf(seed.id));
  person.signature = seed.signature;
  person.province = seed.province;
  person.vip_level = seed.vipLevel;
  person.vip_time = seed.vipLevel > 0 ? now + YEAR : 0;
  // Starts with the whole count from the seed; makeFriends takes out the part that real follows
  // stand for.
  person.earlier.fans = seed.fans;
  person.earlier.follows = seed.follows;
  return person;
}

/** Who follows whom. What others see of somebody's counters stays what the seed says. */
function makeFriends(people: Account[], now: number): void {
  // Each ordered pair is drawn by itself, so one can follow without being followed back. Two
  // different keys keep the chance and the date apart: with a single key, nobody would have
  // followed a creator more than 0.66 of a year ago.
  const ties = people.flatMap((fan) =>
    people
      .filter((person) => person !== fan && fraction(`${fan.id} follows ${person.id}`) < popularity(person))
      .map((person) => ({ fan, person, time: now - fraction(`${fan.id} met ${person.id}`) * YEAR })),
  );
  // Sorted across all people, so that follows are entered in the order in which they happened.
  for (const { fan, person, time } of ties.sort((a, b) => a.time - b.time)) {
    fan.follow(person, true, time);
    // Each real follow replaces one from the seed: 500 fans, 12 of them real accounts here, leave
    // 488 earlier ones. Zero is the floor for seeds that claim fewer than the ties drawn.
    fan.earlier.follows = Math.max(0, fan.earlier.follows - 1);
    person.earlier.fans = Math.max(0, person.earlier.fans - 1);
  }
}

/** Creators are followed by two of three, everybody else by one of ten. */
const popularity = ({ id }: Account) => (creators.some((each) => each.id === id) ? 0.66 : 0.1);

/**
 * The counters come ready-made from the seed, and all_paid is worked out from them, so that sales
 * and takings agree: 40 sales give 40 times the author's share of the price. This writes nothing
 * to a ledger.
 */
function addVideo(world: World, seed: Seeds.Video, now: number): void {
  const author = world.person(seed.creatorId);
  const add_time = now - seed.age * MINUTE;
  author.heard(add_time);
  const video = world.videos.add({
    id: seed.id,
    hash: seed.hash,
    title: seed.title,
    image: seed.image,
    duration: seed.duration,
    author,
    tags: seed.tags,
    category: seed.category,
    add_time,
    price: seed.price,
    preview_time: seed.previewTime,
    check: 1,
    played: seed.played,
    likes: seed.likeCount,
    favorites: seed.favoritesCount,
    buy_count: seed.buyCount,
    all_paid: seed.buyCount * shareOf(seed.price),
  });
  addComments(world, video.comments, seed.comments, now);
}

function addPost(world: World, seed: Seeds.Post, now: number): void {
  const author = world.person(seed.authorId);
  const add_time = now - seed.age * MINUTE;
  author.heard(add_time);
  // A post that is no chapter of a book keeps novel undefined rather than getting an empty record.
  const post = world.posts.add({
    id: seed.id,
    hash: seed.hash,
    author,
    title: seed.title,
    content: seed.content,
    category: seed.board,
    add_time,
    verify: 1,
    media: seed.media,
    tags: seed.tags,
    province: seed.province,
    pinned: seed.pinned,
    views: seed.views,
    likes: seed.likes,
    rewards: seed.rewards,
    price: seed.price,
    novel: seed.novel && { book_title: seed.novel.book, chapter_title: seed.novel.chapter },
  });
  addComments(world, post.comments, seed.comments, now);
}

/**
 * Dramas go in before the channels, because the modules hold the drama records themselves, looked
 * up by id.
 */
function addDramas(world: World, now: number): void {
  for (const seed of dramas) {
    const drama = world.dramas.add({
      id: seed.id,
      hash: seed.hash,
      title: seed.title,
      cover: seed.cover,
      cover_h: seed.wideCover,
      intro: seed.intro,
      pay_mode: seed.payMode,
      type: seed.type,
      tags: seed.tags,
      actors: seed.actors,
      badges: seed.badges,
      author: world.person(seed.authorId),
      publish_time: now - seed.age * MINUTE,
      last_episode_time: now - seed.latestAge * MINUTE,
      play_count: seed.played,
      total_episodes: seed.total,
      finished: seed.finished,
      whole_price: seed.wholePrice,
      likes: seed.likes,
      favorites: seed.favorites,
      oldShape: seed.older,
      episodes: seed.episodes.map(({ id, no, hash, duration, price, title }) => ({
        id,
        episode_no: no,
        hash,
        duration,
        price,
        title,
        image: seed.cover,
      })),
    });
    addComments(world, drama.comments, seed.comments, now);
  }
  world.dramas.tags.push(...dramaTags);
  for (const { id, name, isDefault, modules } of dramaChannels) {
    world.dramas.channels.push({
      id,
      name,
      is_system_default: isDefault,
      modules: modules.map((each) => ({
        id: each.id,
        name: each.name,
        module_type: each.kind,
        dramas: each.dramaIds.map((drama) => world.dramas.get(drama)),
      })),
    });
  }
}

/** Fills the feed of what people do from the comments they left. */
function tellActivity(world: World): void {
  const { posts } = world;
  // At most two comments from each post, so a busy thread cannot fill the feed alone.
  const said = posts.published().flatMap((post) => post.comments.newest(2).map((comment) => ({ post, comment })));
  // Until here the comments are grouped by post; sorting makes note receive them oldest first
  // across all posts.
  said.sort((a, b) => a.comment.add_time - b.comment.add_time);
  for (const { post, comment } of said) posts.note(comment.author, post, comment.content, comment.add_time);
}

/**
 * Seeds have to be listed oldest first: Comments keeps the order of adding, and newest takes from
 * the end. Since no verify is passed they get the default 1, so everybody sees them at once.
 */
function addComments(world: World, comments: Comments, seeds: Seeds.Comment[], now: number): void {
  for (const { authorId, content, age } of seeds) {
    comments.add(world.nextId(), world.person(authorId), content, { add_time: now - age * MINUTE });
  }
}

/** A little play money. */
const giveWelcome = ({ ledger }: Account, time?: number) => ledger.topUp(990, '新人礼：充值赠送', time);

/** What a new account finds. */
export function welcome(world: World, account: Account): void {
  // Given without a time, unlike in seedWorld. The 990 is 9.90 yuan, a sum that the message below
  // and notice 31 spell out, so a change has to reach all three.
  giveWelcome(account);
  world.messages.send(account, MessageType.system, { text: '欢迎来到云帆！钱包里有 9.90 元演示币，随便逛逛吧。' });
}
