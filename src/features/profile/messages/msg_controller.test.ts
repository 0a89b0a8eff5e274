/*
 * Checks the message controller against a mocked service and a phone whose clock the tests set.
 * The cases cover answers that arrive too late, the unread number after opening, when choosing a
 * group loads it again, and the parsing of a post's media.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MessageAPI } from '@/core/services/api/api_message';
import { BlocObj } from '@/core/state/bloc_obj';
import type { ApiAnswer } from '@/domain/api_answer';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { MsgController, parseMessage } from './msg_controller';

// Runs the work directly, so the tests need no dialog on screen.
vi.mock('@/kit/dialogs/loading_dialog', () => ({
  runWithLoading: (_: string, work: () => Promise<unknown>) => work(),
}));

const phone = createPhone();
beforeEach(() => installPhone(phone));
afterEach(() => vi.restoreAllMocks());

/**
 * Imitates an answer of the service: page(3, 2) lists the ids 3 and 2 and gives 2 as last_id.
 */
const page = (...ids: number[]) => ({ code: 1, data: { list: ids.map((id) => ({ id })), last_id: ids.at(-1) } });

test('an answer that was on its way while all was cleared brings nothing back', async () => {
  // A placeholder for the compiler's sake; the promise below runs its function at once and puts
  // the real resolver here before the list is asked for.
  let answer = (_: ApiAnswer) => {};
  vi.spyOn(MessageAPI, 'getList').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  vi.spyOn(MessageAPI, 'clearAll').mockResolvedValue({ code: 1 });
  const controller = new MsgController();
  // Not awaited yet: the request must still be open while everything is cleared, and its answer is
  // released afterwards.
  const loading = controller.listOf('all').refresh();
  await controller.clearAll();
  answer(page(3, 2));
  await loading;
  expect(controller.listOf('all').state).toMatchObject({ items: [], ended: true, loading: 'none' });
});

test('the page keeps how many were unread, the counter falls to none', async () => {
  vi.spyOn(MessageAPI, 'getUnreadCount').mockResolvedValue({ code: 1, data: { count: '3' } });
  const readAll = vi.spyOn(MessageAPI, 'setReadAll').mockResolvedValue({ code: 1 });
  const controller = new MsgController();
  controller.open();
  // Opening must not mark anything as read at once; that call is awaited in the next line.
  expect(readAll).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(readAll).toHaveBeenCalled());
  // The service sent the count as the string '3', the state holds a number, and it stays after all
  // was marked as read.
  expect(controller.state.unread).toBe(3);
  await vi.waitFor(() => expect(BlocObj.global.state.unreadMsgCount).toBe(0));
});

test('a kind that was loaded a moment ago is not asked for again', async () => {
  const getList = vi.spyOn(MessageAPI, 'getList').mockResolvedValue(page(3, 2));
  const controller = new MsgController();
  phone.setClock(1_000_000);
  await controller.listOf('likes').refresh();
  // Cursor 0 for the first page, and the two types that make up the likes.
  expect(getList).toHaveBeenCalledWith(0, [1, 2]);
  // 44,000 after the load the rows still count as fresh, 46,000 after it they don't, so the limit
  // lies between the two.
  phone.setClock(1_044_000);
  controller.select('likes');
  expect(getList).toHaveBeenCalledTimes(1);
  phone.setClock(1_046_000);
  controller.select('likes');
  expect(getList).toHaveBeenCalledTimes(2);
});

test('a kind that could not be loaded is asked for again by choosing it', async () => {
  // The failure comes as a resolved answer with another code than 1, not as a rejection.
  const getList = vi.spyOn(MessageAPI, 'getList').mockResolvedValue({ code: -66, error: '网络异常' });
  const controller = new MsgController();
  await controller.listOf('all').refresh();
  getList.mockResolvedValue(page(3, 2));
  // Goes to another group and back, so that 'all' is chosen anew; the clock is not moved, so the
  // retry can't be due to age.
  controller.select('likes');
  controller.select('all');
  // Checked without waiting: choosing the group starts the load and drops the old failure in the
  // same step.
  expect(controller.listOf('all').state).toMatchObject({ loading: 'first', failure: undefined });
  await vi.waitFor(() => expect(controller.listOf('all').state.items).toHaveLength(2));
});

test('the post of a message has its pictures, named or with a path of their own', () => {
  // A bare name, an object with its own path, and a number, which is expected to be left out.
  const media = ['abc', { path: 'data/x/1.f1d', format: 'gif' }, 7];
  const { post } = parseMessage({ id: 1, ext_info: { post: { hash: 'h', media } } }).ext_info;
  expect(post.media_list.map(({ name }) => name)).toEqual(['abc', 'data/x/1.f1d']);
});
