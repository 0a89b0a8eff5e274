/*
 * Runs the advertisement service against an in-process service whose answers are set by rules,
 * with a simulated phone that records toasts and outside links. The tests follow an advertisement
 * from the loaded lists through its jump to what the person ends up seeing. Configuration,
 * navigator and user state are shared by all tests, so the phone, the pages and the rules are set
 * anew before each one.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Application } from '@/core/foundation/event_bus';
import { BottomNavTo } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { AdService } from './ad_service';

let client: InProcess;
let phone: SimulatedPhone;
beforeAll(async () => {
  client = await startInProcess();
  // `openGame` returns early unless `checkLogin()` passes, so the tests run with the login state
  // set.
  BlocObj.user.add(new UpdateUser(User.empty));
  BlocObj.user.add(new UpdateUserLoginState(true));
});
afterAll(() => client.close());
beforeEach(async () => {
  // A new phone starts with its own record, so toasts of an earlier test are not taken for those
  // of this one.
  phone = createPhone();
  installPhone(phone);
  installBlankPages();
  navigator.reset('/index');
  await client.door.clearRules();
});

/**
 * Reduces the three configured lists to their ids, in the order ads, video header, short video.
 */
const lists = () => {
  const { ads, video_header_ads, short_video_ads } = ServerConfig.appConfig;
  return [ads, video_header_ads, short_video_ads].map((list) => list.map(({ id }) => id));
};

test('one malformed advertisement costs none of the others, and a missing list is empty', async () => {
  // The bare 7 and the id 'two' cannot be read as advertisements, so 1 and 3 remain; the text in
  // place of `short_video_ads` counts as an empty list.
  const ads = [{ id: 1 }, 7, { id: 'two' }, { id: 3, name: '弹窗' }];
  await client.door.rule({ path: '/ad/list', data: { ads, video_header_ads: [{ id: 4 }], short_video_ads: 'none' } });
  expect(await AdService.loadAdList()).toBe(true);
  expect(lists()).toEqual([[1, 3], [4], []]);
});

test('a failure and the reduced mode leave no advertisements behind', async () => {
  await AdService.loadAdList();
  // Keeps a reference to the loaded list. Loading replaces lists instead of emptying them in
  // place, so this one must still have its entries after the failure.
  const held = ServerConfig.appConfig.ads;
  await client.door.rule({ path: '/ad/list', code: -1, error: '繁忙' });
  expect(await AdService.loadAdList()).toBe(false);
  expect(lists()).toEqual([[], [], []]);
  expect(held.length).toBeGreaterThan(0);

  // Forgets the requests of the two loads above, so that the empty list below speaks for the
  // reduced mode alone.
  await client.door.clearRequests();
  ServerConfig.verifyingMode = true;
  expect(await AdService.loadAdList()).toBe(true);
  // The flag lives in the shared configuration and is put back before the last check, so a failure
  // there does not carry it into later tests.
  ServerConfig.verifyingMode = false;
  expect(await client.door.requests('/ad/list')).toEqual([]);
});

test.each([
  [1, true],
  [200, true],
  [0, false],
  [-66, false],
])('a report answered with code %i is taken: %s', async (code, taken) => {
  await client.door.rule({ path: '/ad/report', code });
  expect(await AdStatisticsService.reportView(5, '弹窗广告')).toBe(taken);
});

/**
 * Serves both as part of the targets and as the `thread_hash` expected from them.
 */
const hash = '0123456789abcdef0123456789abcdef';

/** Where a target leads: the page on top with its arguments, what opened outside, or the words of a toast. */
test.each([
  [0, 0, ' https://a.example/x ', 'outside https://a.example/x'],
  [0, 0, 'javascript:alert(1)', '无法打开链接'],
  [0, 0, 'a.example', '无法打开链接'],
  [0, 0, '  ', '/index'],
  [1, 0, ' HTTPS://a.example/x ', '/web {"url":"HTTPS://a.example/x"}'],
  [1, 0, '/my/vip', '/my/vip'],
  [1, 0, 'httpx://a.example', '无法打开链接'],
  [2, 0, '', '/my/vip'],
  [3, 0, '', '/my/recharge'],
  [4, 0, '', 'tab 3'],
  [5, 0, '', 'tab 2'],
  [6, 0, '', 'tab 4'],
  [7, 0, `https://a.example/thread/${hash}`, `/thread {"thread_hash":"${hash}"}`],
  [7, 0, 'none', '帖子参数无效'],
  [8, 0, 'a:b:c', '游戏参数无效'],
  [8, 0, 'abc', '游戏参数无效'],
  [9, 2, '', 'tab 2'],
  [-1, 0, '/my/vip', '/my/vip'],
  [null, 6, 'abc', '游戏参数无效'],
  [null, 0, 'http://a.example/thread/1', 'outside http://a.example/thread/1'],
  [null, 0, `/thread/${hash}`, `/thread {"thread_hash":"${hash}"}`],
  [null, 0, '/env_switch', '无法打开链接'],
  [null, 0, '/no/such/page', '无法打开链接'],
])('jump type %s, advertisement type %i, %j leads to %s', async (jumpType, advertisementType, url, expected) => {
  const tabs: number[] = [];
  const stop = Application.eventBus.on(BottomNavTo, ({ tabIndex }) => tabs.push(tabIndex));
  await AdService.openAd(url, { jumpType, advertisementType });
  // Jumps start pushes without awaiting them, so `openAd` can resolve first; a timer turn lets
  // pending promise callbacks run before the outcome is read.
  await new Promise((done) => setTimeout(done));
  stop();
  // Keeps toasts and outside links from the phone's record and drops every other kind of entry.
  const told = phone.record.flatMap(({ kind, value }) => {
    if (kind === 'toast') return [(value as { message: string }).message];
    return kind === 'open_outside' ? [`outside ${value}`] : [];
  });
  const { name, spec } = navigator.top!;
  const page = spec.args ? `${name} ${JSON.stringify(spec.args)}` : name;
  // The first outcome counts: a toast or outside link, then a tab, then the page on top. The page
  // comes last because there is always one: type 4 yields 'tab 3' although '/index' is on top, and
  // a blank target yields plain '/index' because nothing happened.
  expect([...told, ...tabs.map((tab) => `tab ${tab}`), page][0]).toBe(expected);
});

test('a tab is shown by the home shell that is there, and else by a new one without pop-ups', async () => {
  void navigator.push('/my/vip');
  navigator.open({ kind: 'dialog', name: 'popup_ad', view: () => null });
  await AdService.openAd('', { jumpType: 6 });
  // With a shell in the stack, `popUntil` closes the pushed page and the dialog above it, and the
  // tab change travels as an event.
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index']);
  // Now no home shell is left in the stack, so the jump has to reset to a new one and pass the tab
  // as an argument.
  navigator.reset('/my/download');
  await AdService.openAd('', { jumpType: 6 });
  expect(navigator.stack.map(({ name, spec }) => [name, spec.args])).toEqual([
    ['/index', { tabIndex: 4, skipHomeOverlays: true }],
  ]);
});

test('a game opens at the address that the service gives, and the screen is upright afterwards', async () => {
  await client.door.rule({ path: '/game/enter_url', code: 200, data: { enter_url: 'https://g.example/1' }, times: 1 });
  // The spaces around both codes are trimmed, so the request carries 'XH' and 'tower'.
  await AdService.openAd(' XH : tower ', { jumpType: 8 });
  expect(navigator.top!.name).toBe('/game/play');
  expect(navigator.top!.spec.args).toMatchObject({ game: { platform_code: 'XH', url: 'https://g.example/1' } });
  const [seen] = (await client.door.requests('/game/enter_url')).slice(-1);
  expect(seen!.params).toMatchObject({ platform_code: 'XH', game_code: 'tower' });
  // Turns the screen as a game might; without this, the portrait check below would prove nothing.
  phone.allowOrientations(['landscape']);
  navigator.top!.close();
  // `restoreScreen` runs when the promise of the game page's push resolves, which is some time
  // after `close()` returns, hence the polling.
  await vi.waitFor(() => expect(phone.orientation.value).toBe('portrait'));

  // A refused entry shows the service's own words in place of the general message, and no game
  // page is pushed.
  await client.door.rule({ path: '/game/enter_url', code: -1, error: '游戏维护中' });
  await AdService.openAd('XH:tower', { jumpType: 8 });
  expect(phone.record).toContainEqual(expect.objectContaining({ value: { message: '游戏维护中', type: 'info' } }));
  expect(navigator.top!.name).toBe('/index');
});
