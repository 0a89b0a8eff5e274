/*
 * Lets an account follow people, mark videos, record plays and comment. Calls that switch a mark
 * first find out whether it really changes, and only then move the public counter or tell the
 * other person, so repeating a call does no further harm. Favorites and history share their
 * listing and their choice of what to remove.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { pageBelow } from '../world/paging';
import type { Marks } from '../world/people/marks';
import { MessageType } from '../world/people/messages';
import { checkedComment } from '../world/works/comments';
import { personRecord, videoRecord } from './records';

const PAGE = 20;

/**
 * Builds the handlers for both directions; `isOn` is the state wanted afterwards.
 */
const setFollow =
  (isOn: boolean) =>
  ({ account, params, world }: Call) => {
    const person = world.person(params.int('user_id'));
    if (person === account) throw new Refusal(Code.failed, '不能关注自己');
    // If the state is already as wanted, the call ends here, and the person gets no second
    // message.
    if (account.follows.has(person.id) === isOn) return {};
    account.follow(person, isOn);
    world.messages.sendMark(person, MessageType.followed, { from: account }, isOn);
    return {};
  };

const setLike =
  (isOn: boolean) =>
  ({ account, params, world }: Call) => {
    const video = world.videos.get(params.text('hash'));
    if (account.likes.has(video.hash) === isOn) return {};
    if (isOn) account.likes.add(video.hash);
    else account.likes.remove(video.hash);
    // The counter moves together with the mark: 10 likes become 11, and a second add stops above
    // and leaves 11.
    video.likes += isOn ? 1 : -1;
    world.messages.sendMark(video.author, MessageType.videoLiked, { from: account, video }, isOn);
    return {};
  };

/**
 * Paging runs over the marks, not the videos, so `last_id` is the order of a mark. Marks whose
 * video is gone are dropped after paging; a page may therefore be shorter than 20 while the next
 * one still starts at the right place.
 */
function marked({ account, params, world }: Call, marks: Marks<string>, name: string) {
  const page = pageBelow(marks.newestFirst(), params.int('last_id'), PAGE, (each) => each.order);
  const videos = page.rows.map((each) => world.videos.find(each.key)).filter((each) => each !== undefined);
  return { [name]: videos.map((each) => videoRecord(world, each, account)), last_id: page.last_id };
}

/** Which marks a removal means: those listed, all, or one. */
function chosen({ params }: Call, marks: Marks<string>): string[] {
  // A list of hashes wins over `all`, and `all` wins over a single hash.
  const listed = params.texts('list');
  if (listed.length > 0) return listed;
  // Mapping makes a separate array of keys, so callers can remove marks while they loop over it.
  return params.flag('all') ? marks.newestFirst().map((each) => each.key) : [params.text('hash')];
}

function removeFavorites(call: Call) {
  const { favorites } = call.account;
  for (const hash of chosen(call, favorites)) {
    const video = call.world.videos.find(hash);
    // The mark is removed even if its video is gone; the counter drops only when a mark was really
    // removed and the video still exists.
    if (favorites.remove(hash) && video) video.favorites -= 1;
  }
  return {};
}

function watch({ account, params, world }: Call) {
  const video = world.videos.get(params.text('hash'));
  // A play counts only when the history reports a new entry, so further position updates do not
  // raise `played`.
  if (account.history.add(video.hash)) video.played += 1;
  // Positions are a share of the length, held between 0 and 1: 1.7 is stored as 1 and -0.2 as 0.
  account.positions.set(video.hash, Math.min(1, Math.max(0, params.real('position'))));
  return {};
}

function comment({ account, params, world }: Call) {
  const video = world.videos.get(params.text('video_hash'));
  // The checked text is both stored and sent to the author, so the two cannot differ.
  const content = checkedComment(params.text('content'));
  video.comments.add(world.nextId(), account, content);
  world.messages.send(video.author, MessageType.videoCommented, { from: account, video, text: content });
  return {};
}

export const social: Handlers = {
  '/follow/top': ({ account, world }) => ({
    user: world.creators().map((each) => personRecord(world, each, account)),
  }),
  '/follow/add': setFollow(true),
  '/follow/remove': setFollow(false),
  '/like/add': setLike(true),
  '/like/remove': setLike(false),
  '/favorites/add': ({ account, params, world }) => {
    const video = world.videos.get(params.text('hash'));
    if (account.favorites.add(video.hash)) video.favorites += 1;
    return {};
  },
  '/favorites/remove': removeFavorites,
  '/favorites/list': (call) => marked(call, call.account.favorites, 'favorites'),
  '/history/add': watch,
  '/history/remove': (call) => {
    // Unlike favorites, this leaves the video's counter alone: plays already made still count.
    for (const hash of chosen(call, call.account.history)) call.account.history.remove(hash);
    return {};
  },
  '/history/list': (call) => marked(call, call.account.history, 'histories'),
  '/comment/get': ({ params, world }) =>
    world.videos.get(params.text('video_hash')).comments.page(params.int('last_id')),
  '/comment/add': comment,
};
