/*
 * Checks the event-driven stores with their timing: events are added, a resolved promise is
 * awaited so that the queued microtasks run, and only then is the state read. A phone is installed
 * before each test because membership is judged by its clock.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { GlobalBloc, UpdateUnReadChatMessageCount, UpdateUnReadMessageCount } from './global_bloc';
import { ClearUser, UpdateUser, UpdateUserLoginState, UserBloc, UserState } from './user_bloc';

const phone = createPhone();
beforeEach(() => installPhone(phone));

test('events are handled in their order, after the poster has returned; equal states are not told', async () => {
  const bloc = new GlobalBloc();
  const listener = vi.fn();
  bloc.subscribe(listener);
  bloc.add(new UpdateUnReadMessageCount(3));
  bloc.add(new UpdateUnReadChatMessageCount(2));
  bloc.add(new UpdateUnReadMessageCount(3));
  expect(bloc.state.unreadMsgCount).toBe(0);
  await Promise.resolve();
  expect(bloc.state).toMatchObject({ unreadMsgCount: 3, unreadChatMsgCount: 2 });
  // Three events but two calls: the third sets 3 again, which equals the present state.
  expect(listener).toHaveBeenCalledTimes(2);
});

test('a user is kept by an update without one and forgotten when signed out', async () => {
  const bloc = new UserBloc();
  const user = User.of({ id: 7 });
  bloc.add(new UpdateUser(user));
  bloc.add(new UpdateUser());
  await Promise.resolve();
  expect([bloc.currentUser, bloc.isLogin, bloc.userId]).toEqual([user, true, 7]);
  bloc.add(new UpdateUserLoginState(false));
  await Promise.resolve();
  expect([bloc.currentUser, bloc.isLogin, bloc.userId]).toEqual([undefined, false, 0]);
  bloc.add(new ClearUser());
  bloc.add(new UpdateUser());
  await Promise.resolve();
  // With the user cleared there is nobody to keep, yet the update still signs in.
  expect([bloc.currentUser, bloc.isLogin]).toEqual([undefined, true]);
});

test.each([
  [1, 1, true],
  [1, 0, false],
  [0, 1, false],
])('level %i, ending in %i ms: %s', (vip_level, rest, isVip) => {
  // A rest of 1 ends at 1001, after the clock's 1000; a rest of 0 ends exactly at 1000 and no
  // longer counts.
  vi.useFakeTimers({ now: 1000 });
  expect(new UserState(User.of({ vip_level, vip_time: 1000 + rest })).isVip).toBe(isVip);
  vi.useRealTimers();
});
