/*
 * Holds the table `writes` against a real service run within the tests. Two tests follow the
 * counters in `changes` and share one client that is signed in once, so they compare with counts
 * taken at their start and not with fixed numbers. The other two compare the table with the
 * service's handlers in both directions: no line without a path, and no path that changes data
 * without a line. The last one starts a service of its own.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BlocObj } from '@/core/state/bloc_obj';
import { changes } from '@/core/state/changes';
import type { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { AccountService } from '@/shared/account/account_service';
import { Changes } from '../../../../service/memory/changes';
import { handlers, streams } from '../../../../service/paths';
import { startService } from '../../../../service/server';
import { device } from '../../../../service/testing/caller';
import type { World } from '../../../../service/world/world';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { UserSessionService } from '../user_session_service';
import { SocialAPI } from './api_social';
import { writes } from './writes';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await AccountService.enterDeviceAccount();
});
afterAll(() => client.close());

/**
 * Money is counted along with follows to show that a follow does not disturb what has nothing to
 * do with it.
 */
const counts = () => [changes.count(['follows']), changes.count(['money'])];

test('what was refused has changed nothing; what was done, or may have been, has', async () => {
  const [follows, money] = counts();
  // An id that the service does not know: the call is refused, so neither count may move.
  await SocialAPI.addFollow(987_654);
  expect(counts()).toEqual([follows, money]);
  const [somebody] = (await SocialAPI.getFollowTopUsers()).data!.user as User[];
  await SocialAPI.addFollow(somebody!.id);
  expect(counts()).toEqual([follows! + 1, money]);
  // The answer is lost once, so the client cannot know whether the removal took place.
  // `removeFollow` does not ask again, and the doubtful case has to count as a change.
  await client.door.rule({ path: '/follow/remove', cut: true, times: 1 });
  await SocialAPI.removeFollow(somebody!.id);
  // One for the follow that succeeded and one for the removal with the lost answer.
  expect(counts()).toEqual([follows! + 2, money]);
});

test('money that came from elsewhere is noticed once, and a change is known to the account by itself', async () => {
  const [, money] = counts();
  // The balance changes behind the client's back, so no write of its own has counted it.
  await client.door.changeViewer({ add_money: 1_234_500 });
  await UserSessionService.refreshUserInfo();
  // The second refresh finds the balance already known; counting it again would make the sum below
  // 2 instead of 1.
  await UserSessionService.refreshUserInfo();
  expect(counts()[1]).toBe(money! + 1);
  const paid = await client.door.changeViewer({ add_money: -500 });
  changes.tell(['money']);
  // Nothing here awaits the refresh that `tell` sets off, so the balance is polled until it
  // arrives.
  await expect.poll(() => BlocObj.user.currentUser?.balance).toBe(paid.balance);
  // One from the refresh above and one from `tell`. The new balance that `tell` brought in must
  // not count as a third.
  expect(counts()[1]).toBe(money! + 2);
});

test('every line names a call that the service knows', async () => {
  // Comparing with an empty list, not a number, makes a failure print the unknown paths.
  expect(Object.keys(writes).filter((path) => !(path in handlers) && !(path in streams))).toEqual([]);
});

/** What a service notes while it answers, and nobody sees as a change. */
const notes = /cardKey|published|feedPositions|parts|readers|views|sorted|collections|shelves|boards/;

test('every call that changes something has a line', async () => {
  // Set by the first handler that runs, so at least one call must come before the loop that hands
  // it to `Changes`.
  let world!: World;
  for (const [path, handler] of Object.entries(handlers))
    vi.spyOn(handlers, path).mockImplementation((call) => {
      world = call.world;
      // The handler taken before the spy was put in place, so the call does its real work.
      return handler(call);
    });
  const service = await startService({ settings: { fixedCode: '2468' } });
  const phone = device(service.address);
  const films = (await phone.call('/video/search', { keyword: '', sort: 'play', long: true })).data.list;
  // The first film with price 0; its hash serves the paths outside the community.
  const film = films.find(({ price }: { price: number }) => price === 0).hash;
  const [post] = (await phone.call('/community/list', { category: 2 })).data.list;
  // One set of values for all paths, so the names that different handlers want stand side by side.
  const params = {
    ...{ user_id: 3, role_id: 1, platform_code: 'yunfan', game_code: 'gomoku', category: 2, post_id: post.id },
    ...{ content: '写点什么', title: '一个标题', username: '新名字', keyword: '湖', drama_id: 1, episode_id: 1 },
    ...{ money: 100, amount: 100, plan: 1, plan_id: 1, payment: 1, video_hash: film, post_hash: post.hash },
  };
  const unnamed: string[] = [];
  // Paths with a line may change things, so only the others are tried.
  for (const path of Object.keys(handlers).filter((one) => !Object.hasOwn(writes, one))) {
    // Made anew before each call, so that what it finds belongs to this path alone.
    const changes = new Changes(world, {}, [world.delivery, world.settings, world.tickets.news]);
    await phone.call(path, { ...params, hash: path.startsWith('/community') ? post.hash : film });
    const { changes: found } = JSON.parse(changes.write()) as { changes: { place: string; set: [unknown][] }[] };
    // A place and its changed keys become one text: "likes" with keys 4 and 7 gives "likes 4,7".
    const places = found.map(({ place, set }) => `${place} ${set.map(([key]) => key)}`);
    // The pattern is tried on the whole text, so "views 3" is passed over, while "likes 4" is kept
    // together with the path that caused it.
    unnamed.push(...places.filter((place) => !notes.test(place)).map((place) => `${path} changes ${place}`));
  }
  await service.close();
  vi.restoreAllMocks();
  // A failure lists each path with the place it changed, which shows what line `writes` lacks.
  expect(unnamed).toEqual([]);
});
