/*
 * Checks how comments are paged, sent, refused and kept as drafts, by driving a controller without
 * rendering it. `sourceOf` builds a data source whose `load` and `submit` are mocks, and `open`
 * puts a controller on it. The controllers share the one video `v1`, and typed text outlives its
 * controller, so what one test leaves can turn up in the next. A test therefore sets its own text
 * before it submits.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { marks } from '@/core/state/viewer_marks';
import { Comment } from '@/domain/models/community';
import { User } from '@/domain/models/user';
import { VideoModel } from '@/domain/models/video';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import type { Ended } from '../once/endings';
import type { Outcome } from '../once/once';
import { CommentController } from './comment_controller';
import { type CommentModalDataSource, type CommentModalPage, refusedComment } from './comment_source';

const video = VideoModel.of({ hash: 'v1' });
const page = (ids: number[], lastId: number, reviewing: number[] = []): CommentModalPage => ({
  items: ids.map((id) => Comment.of({ id })),
  lastId,
  reviewingIds: new Set(reviewing),
});

function sourceOf(...pages: CommentModalPage[]) {
  const source = {
    liked: marks.likedVideo('v1'),
    load: vi.fn(),
    submit: vi.fn(async (): Promise<Outcome> => ({ state: 'done' })),
    thanks: '',
    isForAll: true,
    isReviewed: true,
    limit: { longest: 500, refusal: '评论最多500字' },
  };
  // Pages are handed out in the given order, one for each call. After them comes an empty page
  // with cursor 0, so the refresh that follows a sent comment also gets a valid answer.
  for (const one of pages) source.load.mockResolvedValueOnce(one);
  source.load.mockResolvedValue(page([], 0));
  return source satisfies CommentModalDataSource;
}

const open = (source: CommentModalDataSource) => new CommentController(video, source);
const ids = ({ list }: CommentController) => list.state.items.map(({ id }) => id);

beforeAll(() => installPhone(createPhone()));

test('a comment that is refused without a word was still refused', () => {
  const refused = { state: 'refused', code: -4, reason: '' } as const;
  expect(refusedComment(refused)).toMatchObject({ reason: '评论发布失败，未知原因' });
});

test.each([
  ['without a cursor', page([3], 0)],
  ['with the cursor that was sent', page([3], 4)],
])('a comment is listed once, and a page %s is the last', async (_, last) => {
  // Comment 5 comes twice on the first page and is listed once. The second load sends cursor 4; an
  // answer of 0, or of 4 again, ends the list, so the last `loadMore` makes no call. Comment 6
  // stays marked because only a load without a cursor clears the marks.
  const source = sourceOf(page([6, 5, 5], 4, [6]), last);
  const comments = open(source);
  await comments.list.refresh();
  await comments.list.loadMore();
  expect(ids(comments)).toEqual([6, 5, 3]);
  expect(comments.reviewingIds).toEqual(new Set([6]));
  await comments.list.loadMore();
  expect(source.load.mock.calls).toEqual([[undefined], [4]]);
});

test('a comment of 501 characters is not sent; what was typed meanwhile stays', async () => {
  const source = sourceOf();
  const comments = open(source);
  await comments.list.refresh();
  // An emoji here takes two UTF-16 units: 501 characters, but a string length of 1002. The text
  // never reaches the source, whose only recorded call below is the trimmed one.
  comments.writer.set({ text: '😀'.repeat(501) });
  expect(await comments.writer.submit()).toBe(false);
  expect(comments.writer.state.inputError).toBe('评论最多500字');
  comments.writer.set({ text: ' 好看 ' });
  source.submit.mockImplementation(async () => {
    // The field changes while `submit` still runs, so success must not empty it: these words were
    // not part of what was sent.
    comments.writer.set({ text: '还有' });
    return { state: 'done' };
  });
  expect(await comments.writer.submit()).toBe(true);
  expect(source.submit.mock.calls).toEqual([['好看']]);
  expect(comments.writer.state.text).toBe('还有');
});

test('a refused comment stays in the field with the reason', async () => {
  const source = sourceOf();
  source.submit.mockResolvedValue({ state: 'refused', code: -1, reason: '内容含有广告' });
  const comments = open(source);
  await comments.list.refresh();
  comments.writer.set({ text: '加我' });
  expect(await comments.writer.submit()).toBe(false);
  expect(comments.writer.state).toEqual({ text: '加我', isSubmitting: false, inputError: '内容含有广告' });
});

test.each<[Ended, object]>([
  [{ state: 'done' }, { text: '', inputError: '' }],
  [
    { state: 'refused', code: -66, reason: '网络中断，没有发出' },
    { text: '好看', inputError: '网络中断，没有发出' },
  ],
])('a comment that takes long stays in the field until its end is known: %j', async (end, shown) => {
  const source = sourceOf();
  let finish = (_: Ended) => {};
  const ending = new Promise<Ended>((resolve) => {
    finish = resolve;
  });
  source.submit.mockResolvedValue({ state: 'unclear', reason: '正在确认', end: ending });
  const { writer } = open(source);
  writer.set({ text: '好看' });
  // An unclear outcome is not a success yet: `submit` gives false and the text stays beside the
  // interim reason. Only when `end` settles is the field emptied or the final reason shown.
  expect(await writer.submit()).toBe(false);
  expect(writer.state).toEqual({ text: '好看', isSubmitting: false, inputError: '正在确认' });
  finish(end);
  await vi.waitFor(() => expect(writer.state).toMatchObject(shown));
  writer.set({ text: '' });
});

test('what was begun is there again when the comments are opened the next time, until it was sent', async () => {
  const source = sourceOf();
  const reopen = (comments: CommentController) => {
    comments.dispose();
    return open(source);
  };
  let comments = open(source);
  comments.writer.set({ text: '写到一半' });
  comments = reopen(comments);
  expect(comments.writer.state.text).toBe('写到一半');
  // The controller is replaced while its comment is under way. Success must leave the new one with
  // an empty field, and a refusal that arrives after disposal must leave the text for the next.
  const sending = comments.writer.submit();
  comments = reopen(comments);
  await sending;
  expect(comments.writer.state.text).toBe('');
  source.submit.mockResolvedValue({ state: 'refused', code: -1, reason: '内容含有广告' });
  comments.writer.set({ text: '加我' });
  const refused = comments.writer.submit();
  comments.dispose();
  await refused;
  expect(open(source).writer.state.text).toBe('加我');
});

test.each([
  [4, 1, true],
  [3, 1, false],
  [4, -1, false],
])('a member of level %i with %i days left may comment on videos: %s', async (vip_level, days, may) => {
  // `vip_time` is a moment in milliseconds, so -1 puts the end of the membership one day back.
  // Level 4 fails then, just as level 3 does with a day left, and `offer` is called once.
  BlocObj.user.add(new UpdateUser(User.of({ id: 1, vip_level, vip_time: Date.now() + days * 86_400_000 })));
  await Promise.resolve();
  const offer = vi.fn();
  expect(new CommentController(video, undefined, offer).writer.mayWrite()).toBe(may);
  expect(offer).toHaveBeenCalledTimes(may ? 0 : 1);
});
