import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { LocalStorage } from '@/core/storage/local_storage';
import { appLog } from '@/core/utils/log_service';
import { type Game, GameHistory } from '@/domain/models/game';
import { phone } from '@/platform/phone';

const isSame = (a: Game, b: Game) => a.platform_code.trim() === b.platform_code.trim() && a.url.trim() === b.url.trim();

/** What was played last, on this phone. */
export const PlayedGames = {
  /** Those of the lobby: only they are known by an id under which they can be found again. */
  listed: [] as readonly Game[],

  add(game: Game): void {
    const known = game.id > 0 ? game : PlayedGames.listed.find((one) => isSame(one, game));
    if (!known) return;
    const others = LocalHistoryStore.gameHistoryList.filter(({ game_id }) => game_id !== known.id);
    const played: GameHistory = { game_id: known.id, image_url: known.image_url, date: phone.now() };
    LocalHistoryStore.gameHistoryList = [played, ...others].sort((a, b) => b.date - a.date);
    const kept = JSON.stringify(LocalHistoryStore.gameHistoryList.map(GameHistory.toJson));
    LocalStorage.save('game_history', kept).catch((error) => appLog(`游戏记录保存失败：${error}`));
  },
};
