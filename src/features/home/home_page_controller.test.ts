/*
 * Drives HomePageController directly, without rendering the home, and checks its state, the events
 * it sends and the navigator's top entry. Tests go in through open, then fire events on the shared
 * bus or call the controller, and await settled where the effect comes later.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Application } from '@/core/foundation/event_bus';
import { AiDramaRefreshEvent, BottomNavTo, LiveTabVisibilityEvent, PullToRefreshPage } from '@/core/foundation/events';
import { Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import { KxService } from '@/core/services/kx_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUserLoginState } from '@/core/state/user_bloc';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { HomePageController } from './home_page_controller';

let phone: SimulatedPhone;
let controller: HomePageController;
/**
 * Gives way for one timer turn, so that work already queued has run before a test looks.
 */
const settled = () => new Promise((done) => setTimeout(done));

async function open(args?: object): Promise<void> {
  // Has to come first: the controller takes the entry on top as its own.
  navigator.reset('/index', args);
  controller = new HomePageController(navigator.top!, args);
  await controller.initialize();
}

beforeEach(() => {
  phone = createPhone();
  installPhone(phone);
  vi.spyOn(phone, 'exit').mockImplementation(() => {});
  vi.spyOn(KxService, 'checkUpdate').mockResolvedValue('none');
  installBlankPages();
});
afterEach(() => {
  // Takes its handlers off the shared bus; left there, they would go on answering the events of
  // later tests.
  controller.dispose();
  vi.restoreAllMocks();
});

// Only a number that names a tab is taken, and '3' isn't converted; otherwise the state stays at
// Tab.longVideo, which is 0.
test.each([
  [3, 3],
  [7, 0],
  ['3', 0],
  [1.5, 0],
])('opened with the tab %o it shows tab %i', async (tabIndex, shown) => {
  await open({ tabIndex });
  expect(controller.state.currentIndex).toBe(shown);
});

test('events choose the tab; one that names no tab is ignored', async () => {
  await open();
  Application.eventBus.fire(new BottomNavTo(4));
  Application.eventBus.fire(new BottomNavTo(9));
  await settled();
  expect(controller.state.currentIndex).toBe(4);
});

test('a live room hides the bar of its own tab, whichever tab was in sight when it began or ended', async () => {
  await open({ tabIndex: Tab.live });
  const bar = async (event: object) => {
    Application.eventBus.fire(event);
    await settled();
    return controller.state.isBottomNavVisible;
  };
  expect(await bar(new LiveTabVisibilityEvent(false))).toBe(false);
  expect(await bar(new BottomNavTo(Tab.game))).toBe(true);
  // The bar goes again without a new live event, because the controller remembers what was said
  // last.
  expect(await bar(new BottomNavTo(Tab.live))).toBe(false);
  await bar(new BottomNavTo(Tab.game));
  await bar(new LiveTabVisibilityEvent(true));
  expect(await bar(new BottomNavTo(Tab.live))).toBe(true);
});

test.each([
  [Tab.longVideo, PullToRefreshPage],
  [Tab.shortVideo, PullToRefreshPage],
  [Tab.drama, AiDramaRefreshEvent],
])('a second tap on tab %i refreshes it', async (tab, event) => {
  // Starts on another tab, so that the first tap merely switches and only the second counts as a
  // repeat.
  await open({ tabIndex: tab === Tab.longVideo ? Tab.game : Tab.longVideo });
  const refreshed = vi.fn();
  const stop = Application.eventBus.on(event, refreshed);
  controller.onTabTapped(tab);
  await settled();
  expect(refreshed).not.toHaveBeenCalled();
  controller.onTabTapped(tab);
  await settled();
  stop();
  expect(refreshed).toHaveBeenCalledOnce();
});

test('a second tap on 我的 renews the balance and the number of messages', async () => {
  await open({ tabIndex: Tab.profile });
  const asked = [
    vi.spyOn(UserSessionService, 'refreshUserInfo').mockResolvedValue(),
    vi.spyOn(UnreadCountService, 'updateUnReadMessageCount').mockResolvedValue(),
  ];
  BlocObj.user.add(new UpdateUserLoginState(true));
  await settled();
  controller.onTabTapped(Tab.profile);
  for (const ask of asked) expect(ask).toHaveBeenCalledOnce();
});

// The limit is inclusive: 1000 ms still leaves, 1001 doesn't. A clock set back by an hour differs
// by 3,600,000 ms once the sign is dropped, so that press counts as a first one.
test.each([
  [1000, true],
  [1001, false],
  [-3_600_000, false],
])('going back again after %i ms leaves: %s', async (pause, leaves) => {
  await open();
  // Set after open, so that the first press reads 5000 and the second 5000 plus the pause.
  vi.spyOn(phone, 'now')
    .mockReturnValueOnce(5000)
    .mockReturnValue(5000 + pause);
  expect(controller.handleBackPress()).toBe(false);
  expect(controller.handleBackPress()).toBe(leaves);
});

test('an advertisement opens the page that it names, but none that only the client opens', async () => {
  await open({ splashAd: { id: 1, image_url: '', target_url: '/my/vip' } });
  await vi.waitFor(() => expect(navigator.top!.name).toBe('/my/vip'));
  // Opening again resets the stack to /index, so the page from before can't be mistaken for this
  // one's.
  await open({ splashAd: { id: 1, image_url: '', target_url: '/env_switch' } });
  expect(navigator.top!.name).toBe('/index');
});
