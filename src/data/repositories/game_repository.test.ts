/*
 * Checks how GameRepository reads the service's answers, with the GameAPI methods replaced by
 * spies so that no request goes out. Each case feeds one raw answer to a spy, calls the repository
 * and compares what comes back. The server configuration is shared global state, set again before
 * each test, while the spies are undone after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { GameAPI } from '@/core/services/api/api_game';
import { AppConfig } from '@/domain/models/app_config';
import type { Game } from '@/domain/models/game';
import { GameRepository } from './game_repository';

const repository = new GameRepository();
beforeEach(() => {
  // Relative picture paths are joined to res_server while the answer is read, so this has to be
  // set before the repository is called.
  ServerConfig.appConfig = { ...AppConfig.empty, res_server: 'http://res/' };
});
afterEach(() => vi.restoreAllMocks());

const answer = (data: object, more = {}) =>
  vi.spyOn(GameAPI, 'getList').mockResolvedValue({ code: 1, data, ...more } as never);

// In the first category game 3 leads with place 7. Games 1 and 2 tie at 5, as '5' reads as a
// number, and show_index 9 beats 1. Games 4 and 5 are hidden by 2 and 'false', and the string is
// no row.
test('games are sorted inside their category, listed once over all, and hidden where the service says so', async () => {
  const game = (id: number, more: object = {}) => ({ id, url: `g${id}`, platform_code: 'YF', ...more });
  answer({
    list: [
      {
        id: 1,
        name: '热门',
        games: [
          game(1, { relation_show_index: 5, show_index: 1 }),
          game(2, { relation_show_index: '5', show_index: 9, show: 'YES' }),
          game(3, { relation_show_index: 7, image_url: ' img/a.png ' }),
          game(4, { show: 2 }),
          game(5, { relation_show: 'false' }),
          'no game',
        ],
      },
      { id: 2, games: [game(1), game(6, { image_url: 'https://else/b.png' })] },
      { id: 3, show: 0, games: [game(7)] },
      {},
      null,
    ],
  });
  const { games, categories } = await repository.fetchHomeData();
  expect(categories.map((category) => category.games.map(({ id }) => id))).toEqual([
    [3, 2, 1],
    [1, 6],
  ]);
  // Game 1 stands in both categories with the same id, platform and url, so it keeps its first
  // position only.
  expect(games.map(({ id }) => id)).toEqual([3, 2, 1, 6]);
  expect([games[0]!.image_url, games[3]!.image_url]).toEqual(['http://res/img/a.png', 'https://else/b.png']);
});

test.each([
  [{ title: ' 公告 ', content: ' 好消息 ' }, '公告: 好消息'],
  [{ content: '好消息' }, '好消息'],
  [{}, ''],
  ['一句话', '一句话'],
])('the rolling message %o reads %s', async (row, text) => {
  answer({ roll: [row] });
  expect((await repository.fetchHomeData()).rollMessages).toEqual([text]);
});

test.each([
  [{ code: 0, data: { enter_url: 'https://play' } }, 'https://play'],
  [{ code: '200', data: { enter_url: '<html>' } }, '<html>'],
  [{ code: 1, data: {} }, '无法获取游戏入口地址'],
  [{ code: -1, error: '', msg: '维护中' }, '维护中'],
  [{ code: -66, error: null }, '无法获取游戏入口地址'],
])('the entry answer %o gives %s', async (given, result) => {
  vi.spyOn(GameAPI, 'getEnterUrl').mockResolvedValue(given as never);
  const entry = repository.fetchEnterUrl({ platform_code: 'YF', url: 'snake' } as Game);
  // A rejection is turned into its message, so addresses and failures go through the same
  // comparison.
  expect(await entry.catch((error: Error) => error.message)).toBe(result);
});
