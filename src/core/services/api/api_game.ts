/*
 * Lists games and platforms, opens a game and moves money between the balance and a platform. The
 * transfers are writes, so what shows money is renewed after them, while entering a game is only a
 * read.
 */
import type { GamePlatform } from '@/domain/models/game';
import type { MissionName } from '@/platform/contract/missions';
import { read, usText, write } from './api_request';

type Lobby = { list: unknown[]; promotions: unknown[]; roll: unknown[] };
type Recovered = { total_money: number; list: unknown[] };

/** Money that moves is in fen, balances are texts in yuan. */
export const GameAPI = {
  getList: () => read<Lobby>('/game/list_v2', { t: usText() }),
  // Each code goes out under two names with the same value, so a change to one must be made to its
  // twin.
  getEnterUrl: (platform: string, game: string) =>
    read<{ enter_url: string }>('/game/enter_url', {
      platform_code: platform,
      game_code: game,
      gameCorp: platform,
      gameId: game,
    }),
  getPlatformList: () => read<{ list: GamePlatform[] }>('/game/platform_list', { t: usText() }),
  getBalance: (platform_code: string) =>
    read<{ balance: string; transferable: string }>('/game/game_balance', { t: usText(), platform_code }),
  balanceTransferToGame: (money: number, platform_code: string, mission?: MissionName) =>
    write('/game/balance_transfer_to_game', { money, platform_code }, { mission }),
  gameTransferToBalance: (money: number, platform_code: string, mission?: MissionName) =>
    write('/game/game_transfer_to_balance', { money, platform_code }, { mission }),
  // Takes neither amount nor platform; `total_money` in the answer tells how much came back.
  gameTransferAllToBalance: (mission?: MissionName) =>
    write<Recovered>('/game/game_transfer_all_to_balance', {}, { mission }),
};
