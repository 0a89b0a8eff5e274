/*
 * Drives the live controller with a false web view and a false clock. The tests play the web
 * view's part by calling the callbacks that the controller handed over, move time forward, and
 * then read the page state and the counts of loads and reloads.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { BlocObj } from '@/core/state/bloc_obj';
import { ValueNotifier } from '@/core/state/notifier';
import { ClearUser, UpdateUser } from '@/core/state/user_bloc';
import { LocalData } from '@/domain/models/local_data';
import { User } from '@/domain/models/user';
import { composeSettings } from '@/platform/contract/settings';
import type { EmbeddedWebView, WebViewOptions } from '@/platform/contract/web_view';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installSettings } from '@/platform/settings';
import { LivePageController } from './live_page_controller';

/**
 * `clearCache` and `evaluate` must return promises, because the controller calls `catch` on what
 * they give back.
 */
const view = { load: vi.fn(), reload: vi.fn(), clearCache: vi.fn(async () => {}), evaluate: vi.fn() };
/**
 * The options of the latest web view, caught in `createWebView`; calling one of them stands for an
 * event of the page.
 */
let events: WebViewOptions;
let live: LivePageController;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // Set before each test, since some tests make it reject and clearing the mocks is not relied on
  // to undo that.
  view.evaluate.mockResolvedValue('直播');
  installSettings(composeSettings({}, 'http://127.0.0.1:1'));
  const createWebView = (options: WebViewOptions) => {
    events = options;
    return { ...view, addHandler() {}, dispose() {} } as unknown as EmbeddedWebView;
  };
  installPhone(Object.assign(createPhone(), { createWebView }));
  ServerConfig.baseUrl = 'http://127.0.0.1:1';
  SessionStore.localData = LocalData.of({ user_guid: 'a' });
  live = new LivePageController(new ValueNotifier(true));
  live.start();
  // Lets the promise before the first load settle, so each test begins with one load made for guid
  // `a`.
  await vi.advanceTimersByTimeAsync(0);
});
afterEach(() => {
  // The timers were made by the false clock, so they are cleared before the real one returns.
  live.dispose();
  vi.useRealTimers();
});

test('a page that takes long is waited for, and the person is told', async () => {
  // At 8 s nothing has been read, so the page becomes `late`; the pulse at 10 s skips it, because
  // only a page that is `there` is checked.
  await vi.advanceTimersByTimeAsync(15_000);
  expect([live.state.page, view.load.mock.calls.length, view.reload.mock.calls.length]).toEqual(['late', 1, 0]);
  events.loadStop!('');
  expect(live.state.page).toBe('there');
  // Only one that was there can have crashed.
  view.evaluate.mockRejectedValue(new Error('The page does not answer'));
  // The pulse at 20 s gets no title and reloads. The new sketch would last until 28 s, so at 25 s
  // the page is still `coming`.
  await vi.advanceTimersByTimeAsync(10_000);
  expect([live.state.page, view.reload.mock.calls.length]).toEqual(['coming', 1]);
});

test('a page whose pictures are late is shown', async () => {
  // Exactly the controller's threshold of 40, which already counts as read.
  events.progress!(40);
  await vi.advanceTimersByTimeAsync(8_000);
  expect(live.state.page).toBe('there');
});

test('whoever signs in speaks under their own name', async () => {
  events.httpError!({ status: 500, url: '' });
  SessionStore.localData = LocalData.of({ user_guid: 'b' });
  // The page that is on its way has no title yet.
  view.evaluate.mockRejectedValue(new Error('There is no page'));
  await vi.advanceTimersByTimeAsync(10_000);
  events.loadStop!('');
  expect([live.state.page, view.reload.mock.calls.length]).toEqual(['there', 0]);
  expect(view.load.mock.calls.map(([url]) => new URL(url).searchParams.get('guid'))).toEqual(['a', 'b']);
});

test('whoever is signed out leaves nothing behind in a room', async () => {
  // Only the step from signed in to signed out loads anew, so the controller must first have seen
  // the sign-in.
  BlocObj.user.add(new UpdateUser(User.fromJson({ id: 1 })));
  await vi.advanceTimersByTimeAsync(0);
  events.loadStop!('');
  BlocObj.user.add(new ClearUser());
  await vi.advanceTimersByTimeAsync(0);
  expect([live.state.page, view.load.mock.calls.length]).toEqual(['coming', 2]);
});
