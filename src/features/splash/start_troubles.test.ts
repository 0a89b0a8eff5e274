/*
 * Runs SplashController against a service in the same process that is told to spoil one path, and
 * checks that the person still reaches the home. Paths and troubles are crossed, first with a rule
 * that works once, then with one that lasts until it is cleared. Both dialogs that can stop a
 * start are mocked: they leave their continuation in goOn, and answer plays the person who presses
 * the button.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { timeoutPolicies } from '@/core/network/timeout_profile';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { ClearUser } from '@/core/state/user_bloc';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import type { Rule } from '../../../service/wire/control';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { LongVideoPageController } from '../long_video/home/long_video_page_controller';
import { SplashController } from './splash_controller';

/** A hundredth of what a person waits. */
const limit = 300;

/**
 * Both delays are measured against the core timeout of 300 ms set in beforeAll: one is exactly as
 * long, the other 200 times.
 */
const troubles: Record<string, Omit<Rule, 'path'>> = {
  'is refused with -6': { code: -6 },
  'is refused with -1': { code: -1 },
  'ends with 502': { status: 502 },
  'says nonsense': { code: 1, data: 'nonsense' },
  'cannot be read': { damaged: true },
  'comes late': { delay: limit },
  'never comes': { delay: 60_000 },
};
const requests = [
  '/config',
  '/user/user_info',
  '/price_plan/list',
  '/order/payment_list',
  '/channel/list',
  '/community/category',
  '/ad/list',
];

let client: InProcess;
let controller: SplashController;
/** What the person can do about the dialog that is in their way. */
let goOn: (() => void) | undefined;

beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  // Changes the shared policy object in place, so the tests need not sit through real waiting
  // times.
  Object.assign(timeoutPolicies.core.timeouts, { total: limit });
});
afterAll(() => client.close());
beforeEach(async () => {
  // Preferences, user and channels left by an earlier test could hide a load that failed in this
  // one.
  await host.preferences.remove(...Object.keys(await host.preferences.all()));
  BlocObj.user.add(new ClearUser());
  CatalogCache.longVideoCategorys = [];
  goOn = undefined;
  // The promise stays open until answer calls done, just as the real question waits for a person.
  vi.spyOn(UserSessionService, 'showSignedOut').mockImplementation(
    () =>
      new Promise((done) => {
        goOn = done;
      }),
  );
  // The first argument is the dialog's retry, so answering it runs fastStartup again.
  vi.spyOn(KxDialog, 'showCustomDialog').mockImplementation(async (retry) => {
    goOn = retry;
  });
  navigator.reset('/');
  controller = new SplashController(navigator.top!);
});
afterEach(async () => {
  // A question still open is answered first, so that no start is left hanging on it.
  answer();
  await client.door.clearRules();
  controller.dispose();
  vi.restoreAllMocks();
});

const isHome = () => navigator.top!.name !== '/';
/**
 * goOn is emptied before the call, because the call may bring up the next dialog and set it anew.
 */
const answer = () => {
  const dialog = goOn;
  goOn = undefined;
  dialog?.();
};
const within = { timeout: 5000 };
/**
 * Waits until the start has come to rest, either at the home or in front of a dialog.
 */
const settled = () => vi.waitFor(() => expect(isHome() || goOn !== undefined).toBe(true), within);
/**
 * waitFor repeats its callback, so dialogs that follow one another are answered until the home is
 * there.
 */
const arrives = () =>
  vi.waitFor(() => {
    answer();
    expect(isHome()).toBe(true);
  }, within);

/**
 * Three troubles carry a code and meet the seven requests, the other four also meet the two search
 * paths: 3 × 7 + 4 × 9 = 57 cases for each of the two tests.
 */
const cases = Object.keys(troubles).flatMap((trouble) => {
  // What finds the server is asked without an account, and is no answer with a code.
  const search = 'code' in troubles[trouble]! ? [] : ['/dns-query', '/status'];
  return [...search, ...requests].map((path) => [path, trouble] as const);
});

test.each(cases)('%s %s once: the person is at home, as themselves', async (path, trouble) => {
  await client.door.rule({ path, ...troubles[trouble], times: 1 });
  controller.start();
  await settled();
  // Whoever was signed out is asked first.
  expect(isHome()).toBe(trouble !== 'is refused with -6');
  await arrives();
  expect(BlocObj.user.isLogin).toBe(true);
  // Two tabs are fixed, so more than two proves that channels came from the service.
  expect(CatalogCache.longVideoCategorys.length).toBeGreaterThan(2);
});

test.each(cases)('%s %s each time: there is a way on, and what was missing comes by itself', async (path, trouble) => {
  await client.door.rule({ path, ...troubles[trouble] });
  controller.start();
  await settled();
  await client.door.clearRules();
  await arrives();
  // Asked directly, so the test does not depend on when the queued refresh would run.
  await UserSessionService.refreshUserInfo();
  await vi.waitFor(() => expect(BlocObj.user.isLogin).toBe(true));
});

test('channels that the start went without come to the home by themselves, and open on the first', async () => {
  await client.door.rule({ path: '/channel/list', status: 502 });
  controller.start();
  await arrives();
  const home = new LongVideoPageController();
  // Not awaited, so that the two fixed tabs can be seen before the channels arrive.
  void home.initialize();
  expect(home.state.tabs.map(({ tabName }) => tabName)).toEqual(['关注', '热榜']);
  await client.door.clearRules();
  await vi.waitFor(() => expect(home.state.tabs.length).toBeGreaterThan(2), within);
  // Tabs were added after the home had opened, so the position must have moved to the default one.
  expect(home.state.tabs[home.state.position.index.value]).toMatchObject({ isSystemDefault: true });
  home.dispose();
});
