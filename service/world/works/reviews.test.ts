/*
 * Checks when texts, comments, rewards and marks become visible and who is told of them. Each test
 * gets new messages, posts and reviews, while the two people and the id counter live through all
 * of them. The clock is vitest's, so the 30 seconds of a review pass only when a test advances it;
 * settle decides without waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Account } from '../people/account';
import { Messages, MessageType } from '../people/messages';
import { Board } from './boards';
import { Dramas } from './dramas';
import { Posts } from './posts';
import { Reviews } from './reviews';

let id = 0;
const nextId = () => ++id;
const person = (name: string) => new Account(nextId(), name, 0, nextId);

let messages: Messages;
let posts: Posts;
let reviews: Reviews;
const [writer, reader] = [person('写字的人'), person('读书的人')];
const heardBy = (account: Account) => messages.of(account).map(({ text }) => text);

beforeEach(() => {
  // Date is faked along with the timers, so add_time and the moment a review reaches back to come
  // from the same clock.
  vi.useFakeTimers();
  messages = new Messages(nextId);
  posts = new Posts(nextId, messages);
  reviews = new Reviews(posts, new Dramas(messages));
});
afterEach(() => {
  vi.useRealTimers();
});

test('a chapter and what is said about it appear after a while, and only then does anybody hear of them', () => {
  posts.submit({ author: writer, category: Board.novels, title: '纸船渡口', content: '水会认得路。' });
  posts.submit({ author: writer, category: Board.novels, title: '纸船渡口', content: '后来下了雨。' });
  reviews.soon(writer);
  expect(posts.published()).toEqual([]);
  vi.advanceTimersByTime(60_000);
  const chapters = posts.published().map(({ novel }) => novel!);
  // Both chapters were written in the same faked millisecond, so the higher id comes first;
  // sorting frees the check from that order.
  expect(chapters.map(({ chapter_title }) => chapter_title).sort()).toEqual(['第1章', '第2章']);
  // Removes the notices of approval, so that only the comment can show up below.
  messages.clear(writer);

  const [chapter] = posts.published();
  posts.comment(chapter!, reader, '等下一章');
  expect([heardBy(writer), posts.activity(), chapter!.comments.count]).toEqual([[], [], 0]);
  // The service ended meanwhile.
  reviews.resume();
  // Posting the comment started no timer. It is resume that finds it waiting and starts one.
  vi.advanceTimersByTime(60_000);
  expect([heardBy(writer), posts.activity().length, chapter!.comments.count]).toEqual([['等下一章'], 1, 1]);
});

test('each text waits its own time, whatever else its author has written', () => {
  const titles = () => posts.published().map(({ title }) => title);
  for (const title of ['早写的', '晚写的']) {
    posts.submit({ author: writer, category: Board.nearby, title, content: '风很大。' });
    reviews.soon(writer);
    vi.advanceTimersByTime(20_000);
  }
  // The first text was due at 30 seconds, the second, written at 20, is due at 50. The clock
  // stands at 40.
  expect(titles()).toEqual(['早写的']);
  vi.advanceTimersByTime(20_000);
  expect(titles()).toEqual(['晚写的', '早写的']);
});

test('words that come with a reward, now or after their review, are one note and one notice with it', () => {
  // On the first board the comment is announced at once, on the novels' board only when the
  // reader's review is settled. Both must end alike.
  for (const category of [Board.nearby, Board.novels]) {
    posts.submit({ author: writer, category, title: '江边', content: '风很大。' });
    reviews.settle(writer, 1);
    messages.clear(writer);
    const post = posts.published().find((each) => each.category === category)!;
    posts.reward(post, reader, 1000);
    // A second, equal reward shows that the words join just one of them and leave the other's
    // notice alone.
    posts.reward(post, reader, 1000);
    posts.comment(post, reader, '🎁 打赏了 ¥10.0\n买张新纸');
    reviews.settle(reader, 1);
    expect(heardBy(writer)).toEqual(['打赏了你 ¥10.00：买张新纸', '打赏了你 ¥10.00']);
    expect(post.comments.page(0).comments).toMatchObject([
      { type: 1, gift_amount: 10, content: '🎁 打赏了 ¥10.0\n买张新纸' },
      { type: 1, gift_amount: 10, content: '打赏了作者' },
    ]);
  }
});

test('a like that goes and comes is heard of once, also by somebody who has cleared their messages', () => {
  const about = { from: reader };
  const like = (isOn: boolean) => messages.sendMark(writer, MessageType.followed, about, isOn);
  for (const isOn of [true, false, true, true]) like(isOn);
  expect(messages.of(writer)).toMatchObject([{ read: false }]);
  // Taken back before everything is read, so the mark that follows must arrive unread.
  like(false);
  messages.readAll(writer);
  like(true);
  expect(messages.of(writer)).toMatchObject([{ read: false }]);
  messages.clear(writer);
  // After a clear the same mark stays silent, even when it goes and comes again.
  for (const isOn of [false, true]) like(isOn);
  expect(messages.of(writer)).toEqual([]);
});
