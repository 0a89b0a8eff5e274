/*
 * Drives ThreadListController against an in-process server whose door sets answers by rule and
 * records requests. Rules and requests are cleared after each test, but the clock and the
 * repository's kept pages are shared by the whole run. Each test therefore uses a board of its own
 * (1, 2 and 0), so that a page kept by one cannot answer another.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { SocialAPI } from '@/core/services/api/api_social';
import { UserAPI } from '@/core/services/api/api_user';
import { ThreadListRepository } from '@/data/repositories/thread_list_repository';
import { CommunityCategory } from '@/domain/models/community';
import type { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { ThreadListController } from './thread_list_controller';

let client: InProcess;
const phone = createPhone();
beforeAll(async () => {
  client = await startInProcess();
  installPhone(phone);
  await UserAPI.getInfo();
});
afterEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
});
afterAll(() => client.close());

/**
 * The same instance that the controller reads, so a page preloaded here is the one it finds.
 */
const { boards } = ThreadListRepository.instance;
/**
 * Counts the requests for one path since the last clearing.
 */
const asked = async (path = '/community/list') => (await client.door.requests(path)).length;

it('a board that was loaded ahead shows without a request, and is renewed once it is three minutes old', async () => {
  ThreadListRepository.instance.preload(1);
  await boards.get(1);
  const controller = new ThreadListController(1);
  await controller.rows.refresh();
  const before = controller.rows.state.items;
  expect(before.length).toBeGreaterThan(5);
  expect(before[0]!.isPinned).toBe(true);
  expect(await asked()).toBe(1);

  // 170 seconds are below the limit of 180 for a numbered board, so the kept page answers alone.
  // The next 20 make it 190, and the renewal goes out.
  phone.setClock(phone.now() + 170_000);
  await controller.rows.refresh();
  expect(await asked()).toBe(1);
  phone.setClock(phone.now() + 20_000);
  // Has to be in place before the refresh, because the renewal behind the old page is what
  // receives this answer.
  await client.door.rule({
    path: '/community/list',
    code: 1,
    data: { list: [{ id: 9, hash: 'new', content: '刚刚发布', ext_info: {} }], last_id: 0 },
  });
  await controller.rows.refresh();
  // The refresh itself settles with the old page; the new one follows in the background, hence the
  // waiting.
  await vi.waitFor(() => expect(controller.rows.state.items.map(({ thread }) => thread.hash)).toEqual(['new']));
  expect(await asked()).toBe(2);
});

it('the board of new posts goes on until a page has something to see', async () => {
  // Set before the controller is built, since its constructor already picks the filter for the
  // board with mattersOf.
  CatalogCache.communityCategorys = [CommunityCategory.of({ id: 2, name: '最新' })];
  // Without media this post is filtered out on the board of new posts; the copy below has a
  // picture and stays.
  const word = { id: 1, hash: 'word', content: '只有字', ext_info: {} };
  const picture = { ...word, id: 2, hash: 'picture', media: ['a1'] };
  await client.door.rule({ path: '/community/list', code: 1, data: { list: [picture, word], last_id: 30 } });
  await client.door.rule({ path: '/community/list', code: 1, data: { list: [word], last_id: 15 }, times: 1 });
  const controller = new ThreadListController(2);
  await controller.rows.refresh();
  expect(controller.rows.state.items.map(({ thread }) => thread.hash)).toEqual(['picture']);
  expect(await asked()).toBe(2);
});

it('a refusal says why, and the follow board loads anew after somebody was followed', async () => {
  // Limited to one request, so the first load is refused and the reload gets the usual answer.
  await client.door.rule({ path: '/community/list_follow', code: 9, error: '维护中', times: 1 });
  const controller = new ThreadListController(0);
  await controller.rows.refresh();
  expect(controller.rows.state.failure).toBe('加载失败：维护中');
  controller.reload();
  await vi.waitFor(() => expect(controller.rows.state.ended).toBe(true));
  // With nothing changed, looking again asks for nothing: the count stays at two, the refused
  // request and the reload. After addFollow the same call leads to a third.
  controller.rows.lookAgain();
  expect(await asked('/community/list_follow')).toBe(2);
  const [somebody] = (await SocialAPI.getFollowTopUsers()).data!.user as User[];
  await SocialAPI.addFollow(somebody!.id);
  controller.rows.lookAgain();
  await vi.waitFor(async () => expect(await asked('/community/list_follow')).toBe(3));
});
