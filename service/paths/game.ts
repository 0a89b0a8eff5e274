import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { gameDocument } from '../pages';
import { Refusal } from '../refusal';
import { EntryType } from '../world/money/ledger';
import { GAMES, gameAddress, lobby, moveFromGame, moveToGame, PLATFORMS, platformOf } from '../world/works/games';

const yuan = (fen: number) => (fen / 100).toFixed(2);

const moneyAt = ({ account }: Call, code: string) => account.gameWallets.get(code)?.money ?? 0;

/** Where most of the person's money lies comes first: that is where they look for it. */
const platforms = (call: Call) => ({
  list: [...PLATFORMS].sort((a, b) => moneyAt(call, b.platform_code) - moneyAt(call, a.platform_code)),
});

function enter({ params, address, account }: Call) {
  const game = GAMES.find((each) => each.code === params.text('game_code'));
  if (!game || account.banned) throw new Refusal(Code.failed, '游戏维护中，请稍后再来');
  // Platforms differ: some answer with an address, some with the page itself.
  const isText = game.code === 'jigsaw';
  return { enter_url: isText ? gameDocument(game, address) : gameAddress(address, game.code) };
}

function takeBack({ account, world }: Call, code: string, money: number, type?: EntryType): void {
  const trouble = world.outOfOrder.get(code);
  if (trouble) throw new Refusal(Code.failed, trouble);
  moveFromGame(account, code, money, type);
}

function takeAllBack(call: Call) {
  let total = 0;
  const list = PLATFORMS.map(({ name, platform_code }) => {
    const money = moneyAt(call, platform_code);
    const result = (status: string, error = '') => ({ platform_code, platform_name: name, status, error });
    if (money === 0) return result('skip');
    try {
      takeBack(call, platform_code, money, EntryType.allFromGames);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return result('failed', error.message);
    }
    total += money;
    return result('success');
  });
  return { total_money: total, list };
}

export const game: Handlers = {
  '/game/list_v2': ({ address }) => lobby(address),
  '/game/enter_url': enter,
  '/game/platform_list': platforms,
  '/game/game_balance': (call) => {
    const money = moneyAt(call, platformOf(call.params.text('platform_code')).platform_code);
    // None of these games holds money back while it runs.
    return { transferable: yuan(money), balance: yuan(0) };
  },
  '/game/balance_transfer_to_game': ({ account, params }) => {
    moveToGame(account, params.text('platform_code'), params.int('money'));
    return {};
  },
  '/game/game_transfer_to_balance': (call) => {
    takeBack(call, call.params.text('platform_code'), call.params.int('money'));
    return {};
  },
  '/game/game_transfer_all_to_balance': takeAllBack,
};
