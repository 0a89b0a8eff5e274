import { GameHistory } from '@/domain/models/game';
import { SearchHistory } from '@/domain/models/search_history';
import { watched } from '../state/watched';
import { LocalStorage } from '../storage/local_storage';
import { rowsOf } from '../utils/rows_of';

async function read<T>(key: string, parse: (row: unknown) => T): Promise<readonly T[]> {
  try {
    return rowsOf(JSON.parse((await LocalStorage.get(key)) ?? '[]'), parse, '启动数据');
  } catch {
    return [];
  }
}

/** What was searched and played on this device; those who change a list store it. */
export const LocalHistoryStore = watched({
  searchHistoryList: [] as readonly SearchHistory[],
  gameHistoryList: [] as readonly GameHistory[],

  /** Whoever adds to a history stores the whole list, so it has to be there whether anybody signs in or not. */
  async load(): Promise<void> {
    [this.searchHistoryList, this.gameHistoryList] = await Promise.all([
      read('search_history', SearchHistory.fromJson),
      read('game_history', GameHistory.fromJson),
    ]);
  },
});
