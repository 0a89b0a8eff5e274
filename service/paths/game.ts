import { type Call, type Handlers, Refusal } from '../call';
import { Code } from '../codes';
import { gameDocument } from '../pages';
import { EntryType } from '../world/money/ledger';
import { GAMES, gameAddress, lobby, moveFromGame, moveToGame, PLATFORMS, platformOf } from '../world/works/games';

const platforms = Object.freeze({ list: PLATFORMS });
const yuan = (fen: number) => (fen / 100).toFixed(2);

function enter({ params, address, account }: Call) {
  const game = GAMES.find((each) => each.code === params.text('game_code'));
  if (!game || account.banned) throw new Refusal(Code.failed, '游戏维护中，请稍后再来');
  // Platforms differ: some answer with an address, some with the page itself.
  const isText = game.code === 'jigsaw';
  return { enter_url: isText ? gameDocument(game, address) : gameAddress(address, game.code) };
}

function takeAllBack({ account }: Call) {
  let total = 0;
  const list = PLATFORMS.map(({ name, platform_code }) => {
    const money = account.gameWallets.get(platform_code)?.money ?? 0;
    if (money > 0) moveFromGame(account, platform_code, money, EntryType.allFromGames);
    total += money;
    return { platform_code, platform_name: name, status: money > 0 ? 'success' : 'skip', error: '' };
  });
  return { total_money: total, list };
}

export const game: Handlers = {
  '/game/list_v2': ({ address }) => lobby(address),
  '/game/enter_url': enter,
  '/game/platform_list': () => platforms,
  '/game/game_balance': ({ account, params }) => {
    const { platform_code } = platformOf(params.text('platform_code'));
    const money = account.gameWallets.get(platform_code)?.money ?? 0;
    return { transferable: yuan(account.ledger.balance), balance: yuan(money) };
  },
  '/game/balance_transfer_to_game': ({ account, params }) => {
    moveToGame(account, params.text('platform_code'), params.int('money'));
    return {};
  },
  '/game/game_transfer_to_balance': ({ account, params }) => {
    moveFromGame(account, params.text('platform_code'), params.int('money'));
    return {};
  },
  '/game/game_transfer_all_to_balance': takeAllBack,
};
