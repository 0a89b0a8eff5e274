/*
 * Runs the viewer's actions against a service started in the same process, with the clock under
 * the test's control. It covers taps that set a mark at once as well as `askToFollow`, which waits
 * for the answer.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUserLoginState } from '@/core/state/user_bloc';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { creators } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { viewerActions } from './viewer_actions';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await UserAPI.getInfo();
  BlocObj.user.add(new UpdateUserLoginState(true));
});
afterAll(() => client.close());

test('the second tap of a double one does not stop what the first began; after a refusal it tries again', async () => {
  // However long the service takes, the taps are one double tap.
  let now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const [first, second, third] = creators.map(({ id }) => id) as [number, number, number];
  viewerActions.follow(first, true);
  viewerActions.follow(first, false);
  expect(viewerMarks.get(marks.followedUser(first))).toBe(true);
  viewerActions.like('film', true);
  viewerActions.like('film', false);
  expect(viewerMarks.get(marks.likedVideo('film'))).toBe(true);
  // Exactly one request to add shows that the opposite second tap sent no second one.
  await vi.waitFor(async () => expect(await client.door.requests('/follow/add')).toHaveLength(1));
  // Refuses a single request, so the first of the three calls below fails, the second succeeds,
  // and the third is dropped as the tail of a double tap.
  await client.door.rule({ path: '/follow/add', code: -1, error: '操作太频繁', times: 1 });
  const answers = [];
  for (const on of [true, true, false]) answers.push(await viewerActions.askToFollow(second, on));
  expect(answers).toEqual([false, true, false]);
  const slow = viewerActions.askToFollow(third, true);
  now += 2000;
  expect(await slow).toBe(true);
  // The clock now reads 3200: 2200 after the call began but only 200 after its answer, so the
  // opposite tap is still ignored.
  now += 200;
  expect(await viewerActions.askToFollow(third, false)).toBe(false);
  expect(await client.door.requests('/follow/remove')).toEqual([]);
  vi.restoreAllMocks();
});
