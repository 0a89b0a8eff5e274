/*
 * Checks how a game's controller turns events of its web view into a failure text, and how two
 * steps back leave the game. A phone whose web view is a bare stub is installed first, because the
 * controller asks for its view in the constructor. The tests then call the captured events or move
 * the clock by hand.
 */
import { expect, test, vi } from 'vitest';
import { Game } from '@/domain/models/game';
import { ToastService } from '@/kit/toast/toast_service';
import type { EmbeddedWebView, WebViewOptions } from '@/platform/contract/web_view';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { GamePlayController } from './game_play_controller';

const url = 'http://127.0.0.1:1/games/gems';

test.each([
  [
    'answers with an error',
    (events: WebViewOptions) => events.httpError!({ status: 500, url }),
    '游戏加载失败，请稍后重试',
  ],
  [
    'stays silent',
    (events: WebViewOptions) => events.loadError!({ text: 'ERR_CONNECTION_TIMED_OUT', url, isPage: true }),
    '服务器连接失败，请稍后重试',
  ],
  [
    'lacks a picture',
    (events: WebViewOptions) => events.loadError!({ text: 'ERR_FAILED', url, isPage: false }),
    undefined,
  ],
])('a game that %s', (_, happen, failure) => {
  let events: WebViewOptions = {};
  const createWebView = (options: WebViewOptions) => {
    // The controller's handlers are kept here, so the test can fire them as the web view would.
    events = options;
    return { load() {}, dispose() {} } as unknown as EmbeddedWebView;
  };
  installPhone(Object.assign(createPhone(), { createWebView }));
  const play = new GamePlayController(
    { ...Game.empty, url },
    () => {},
    () => ({}),
  );
  // A new load clears the failure, so what is checked below comes from the event alone.
  events.loadStart!(url);
  happen(events);
  expect(play.state.failure).toBe(failure);
});

test('two quick steps back leave a game, and the hint goes with it', () => {
  const phone = createPhone();
  const createWebView = () => ({ dispose() {} }) as unknown as EmbeddedWebView;
  installPhone(Object.assign(phone, { createWebView }));
  // The clock stands still at 0 until the test moves it.
  const now = vi.spyOn(phone, 'now').mockReturnValue(0);
  const game = new GamePlayController(
    Game.empty,
    () => {},
    () => ({}),
  );
  expect(game.back()).toBe(false);
  // 1001 ms after the first step is just beyond the limit of 1000, so this step counts as a first
  // one again. The next comes at the same instant and leaves.
  now.mockReturnValue(1001);
  expect(game.back()).toBe(false);
  expect(ToastService.shown.value).toHaveLength(1);
  expect(game.back()).toBe(true);
  game.dispose();
  expect(ToastService.shown.value).toEqual([]);
});
