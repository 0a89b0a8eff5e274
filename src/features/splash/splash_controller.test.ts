/*
 * Runs whole starts of the client against a service in the same process and checks where each one
 * ends: at home, at an advertisement, in the reduced mode or in a dialog. Rules on the service's
 * door delay or spoil single paths, while stored preferences carry over what one start leaves for
 * the next. Each test waits for the navigator to leave '/' and then looks at the shared stores.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { ClearUser } from '@/core/state/user_bloc';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { pictureOf } from '../../../service/content';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { SplashController } from './splash_controller';

let client: InProcess;
let controller: SplashController;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
});
afterAll(() => client.close());
beforeEach(async () => {
  // Rules and preferences outlive a test, so both are emptied before the controller is made;
  // otherwise a cached configuration could hide a failure.
  await client.door.clearRules();
  await host.preferences.remove(...Object.keys(await host.preferences.all()));
  navigator.reset('/');
  controller = new SplashController(navigator.top!);
});
afterEach(() => controller.dispose());

/** Starts and answers where the client has gone, or the name of the dialog that keeps it. */
async function start(): Promise<string> {
  // Subscribes before the controller starts, so that no move is missed. The promise has no failing
  // end: a client that stays on '/' runs into the test's time limit.
  const arrived = new Promise<string>((resolve) => {
    const stop = navigator.subscribe(() => {
      // The navigator may report changes while the splash is still on top; these do not count as
      // an arrival.
      if (navigator.top!.name === '/') return;
      stop();
      resolve(navigator.top!.name);
    });
  });
  controller.start();
  return arrived;
}

test('a start loads everything that the features need at once', async () => {
  // The 7 is no entry of a search history and has to be dropped, while the valid entry beside it
  // stays.
  await host.preferences.set('search_history', '[{"keyword":"雪山","date":1},7]');
  await client.door.rule({ path: '/config', data: { res_server: `${client.service}/` } });
  expect(await start()).toBe('/index');
  expect(BlocObj.user.isLogin).toBe(true);
  expect(CatalogCache.pricePlans.length).toBeGreaterThan(0);
  expect(CatalogCache.orderPaymentList.length).toBeGreaterThan(0);
  expect(CatalogCache.communityCategorys.slice(0, 2).map(({ name }) => name)).toEqual(['关注', '热门']);
  expect(LocalHistoryStore.searchHistoryList).toEqual([{ keyword: '雪山', date: 1 }]);
});

// The first pass starts with empty preferences, the second with what the first has left. The
// channel list is held back for 1000 ms each time: modules asked for after its answer come at
// least that much later, modules asked for at once come sooner.
test('what the home opens on is asked for once, and at once where the last start has opened there', async () => {
  const delay = 1000;
  for (const isKnown of [false, true]) {
    await client.door.clearRequests();
    // `times: 1` uses the rule up within its pass, so the second pass sets its own.
    await client.door.rule({ path: '/channel/list', delay, times: 1 });
    navigator.reset('/');
    controller = new SplashController(navigator.top!);
    await start();
    const [list] = await client.door.requests('/channel/list');
    const modules = await client.door.requests('/channel/modules');
    expect(modules).toHaveLength(1);
    expect(modules[0]!.time - list!.time < delay).toBe(isKnown);
  }
});

test('a configured advertisement comes first, with its picture', async () => {
  const splash = [{ id: 1, image_url: pictureOf('tall/lighthouse') }];
  await client.door.rule({ path: '/config', data: { res_server: `${client.service}/`, splash } });
  expect(await start()).toBe('/ad');
  // The length shows that real picture data was handed over, not an empty body.
  expect((navigator.top!.spec.args as { imageBytes: Uint8Array }).imageBytes.length).toBeGreaterThan(1000);
});

test('whoever has only changed accounts hears so at home, and neither sees nor waits for an advertisement', async () => {
  const splash = [{ id: 1, image_url: pictureOf('tall/lighthouse') }];
  await client.door.rule({ path: '/config', data: { res_server: `${client.service}/`, splash } });
  // Both answers would take a minute, so an arrival within 2.5 seconds proves that neither was
  // waited for.
  for (const path of ['/ad/list', '/user/user_info']) await client.door.rule({ path, delay: 60_000 });
  const phone = createPhone({ handover: { words: '登录成功', user: { id: 7, username: '山雀' } } });
  installPhone(phone);
  const begun = performance.now();
  expect(await start()).toBe('/index');
  expect(performance.now() - begun).toBeLessThan(2_500);
  expect(navigator.top!.spec.args).toEqual({ skipHomeOverlays: true });
  // This person can only come from the handover, as the user request is still held back.
  expect(BlocObj.user.currentUser).toMatchObject({ id: 7, username: '山雀' });
  // The message may be shown after the arrival that `start` waits for, hence the polling.
  await expect
    .poll(() => phone.record.map(({ value }) => value))
    .toContainEqual({ message: '登录成功', type: 'success' });
  // `beforeAll` installs the phone only once, so a plain one is put back for the tests that
  // follow.
  installPhone(createPhone());
});

test('a list of advertisements that does not come keeps nobody waiting', async () => {
  await client.door.rule({ path: '/ad/list', delay: 60_000 });
  const begun = performance.now();
  await start();
  expect(performance.now() - begun).toBeLessThan(5_000);
});

test('a new server leads to the reduced mode, and the next start without one out of it', async () => {
  // The rule answers once, so the second start gets a configuration without a new server. The
  // advertisement in it must not be shown: the start goes to '/index2', not '/ad'.
  await client.door.rule({ path: '/config', data: { new_server: client.service, splash: [{ id: 1 }] }, times: 1 });
  expect(await start()).toBe('/index2');
  // Both flags are checked again after the second start, as they are shared state that has to be
  // set back.
  expect([ServerConfig.verifyingMode, ServerConfig.playGateEnabled]).toEqual([true, false]);
  navigator.reset('/');
  controller = new SplashController(navigator.top!);
  await start();
  expect([ServerConfig.verifyingMode, ServerConfig.playGateEnabled]).toEqual([false, true]);
});

test.each([
  ['/config', '配置加载失败，请重试！'],
  ['/price_plan/list', '数据加载失败，请重试！'],
  ['/order/payment_list', '数据加载失败，请重试！'],
  ['/community/category', '数据加载失败，请重试！'],
])('%s fails: %s', async (path, message) => {
  // The request itself succeeds here; it is the code in the answer that reports the failure.
  await client.door.rule({ path, code: 900 });
  expect(await start()).toBe('confirm');
  expect(controller.state).toEqual({ status: message, failed: true });
  // Back must not close the dialog, or the person would be left on a splash that has stopped.
  await navigator.back();
  expect(navigator.top!.name).toBe('confirm');
  // Holds in each row, even when the categories are what failed to load.
  expect(CatalogCache.communityCategorys.length).toBeGreaterThanOrEqual(2);
});

test('the configuration of an earlier start is enough', async () => {
  await client.door.rule({ path: '/config', data: { new_server: '', qun: 'first' }, times: 1 });
  await start();
  // `start` can return before the configuration is stored. Without this wait the second start
  // might find no copy to fall back on.
  await expect.poll(() => host.preferences.get('startup_config_cache_time')).not.toBeNull();
  navigator.reset('/');
  controller = new SplashController(navigator.top!);
  await client.door.rule({ path: '/config', status: 500 });
  expect(await start()).toBe('/index');
  // 'first' was only in the answer to the first start, so finding it here proves that the stored
  // copy was used.
  expect(ServerConfig.appConfig.qun).toBe('first');
});

test('a user request that fails lets the client start without an account', async () => {
  // The signed-in state is shared by the tests in this process; a login left by an earlier one
  // would spoil the last check.
  BlocObj.user.add(new ClearUser());
  await client.door.rule({ path: '/user/user_info', code: 900 });
  expect(await start()).toBe('/index');
  expect(BlocObj.user.isLogin).toBe(false);
});
