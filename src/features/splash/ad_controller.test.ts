/*
 * Checks how the splash advertisement ends: by its countdown, by a tap, or at once when there is
 * no picture. Fake timers drive the seconds, and spies stand in for the statistics and for opening
 * links, so each test reads the navigator and the call counts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { AdController } from './ad_controller';

const phone = createPhone();
const opened = vi.spyOn(phone, 'openOutside').mockResolvedValue(true);
const view = vi.spyOn(AdStatisticsService, 'reportView').mockResolvedValue(true);
const click = vi.spyOn(AdStatisticsService, 'reportClick').mockResolvedValue(true);

beforeEach(() => {
  vi.useFakeTimers();
  // Clears the recorded calls but keeps the mocked results, so each test counts from zero.
  vi.clearAllMocks();
  installPhone(phone);
  installBlankPages();
  navigator.reset('/ad');
});
afterEach(() => vi.useRealTimers());

/**
 * Without a target there are no arguments at all, so the controller has no advertisement.
 */
function show(target_url?: string): AdController {
  const splashAd = { id: 7, image_url: '', target_url: target_url ?? '' };
  const args = target_url === undefined ? undefined : { splashAd, imageBytes: new Uint8Array(1) };
  const controller = new AdController(navigator.top!, args);
  controller.start();
  return controller;
}
const arrivedWith = () => {
  const { name, args } = navigator.top!.spec;
  return [name, (args as { splashAd?: { id: number } } | undefined)?.splashAd?.id];
};

test('it counts from five to one and leaves after six seconds', () => {
  const controller = show('/my/vip');
  const seen: number[] = [];
  // The first second only starts the counting, so 5 is seen twice: at the opening and after 1000
  // ms. 1 is reached after 5000 ms, and 0 leaves after 6000.
  for (let second = 1; second <= 5; second++) {
    vi.advanceTimersByTime(1000);
    seen.push(controller.state.countdown);
  }
  expect([seen, navigator.top!.name]).toEqual([[5, 4, 3, 2, 1], '/ad']);
  vi.advanceTimersByTime(1000);
  expect(arrivedWith()).toEqual(['/index', undefined]);
  expect([view.mock.calls.length, click.mock.calls.length]).toEqual([1, 0]);
});

// Each row holds the target, the id handed on to the home shell, and how many links open outside.
test.each([
  ['/my/vip', 7, 0],
  ['https://a.example/x', undefined, 1],
])('two taps follow %s once', async (target, handedOn, outside) => {
  // The first call sets `followed` before it waits for anything, so the second returns without a
  // click report.
  const controller = show(target);
  await Promise.all([controller.follow(), controller.follow()]);
  expect(arrivedWith()).toEqual(['/index', handedOn]);
  expect([opened.mock.calls.length, click.mock.calls.length]).toEqual([outside, 1]);
  // The home shell replaces the advertisement, so back cannot lead to it.
  expect(navigator.stack).toHaveLength(1);
});

test('without a picture it is not there', () => {
  show();
  expect(arrivedWith()).toEqual(['/index', undefined]);
  expect(view).not.toHaveBeenCalled();
});
