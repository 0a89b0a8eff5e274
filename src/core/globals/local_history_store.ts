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

const readDraft = (row: unknown): readonly [string, string] => {
  const [about, text] = Array.isArray(row) ? row : [];
  if (typeof about !== 'string' || typeof text !== 'string') throw new TypeError('no draft');
  return [about, text];
};

/** What its person has searched, played and half written on this device; those who change a list store it. */
export const LocalHistoryStore = watched({
  searchHistoryList: [] as readonly SearchHistory[],
  gameHistoryList: [] as readonly GameHistory[],
  /** Comments, by what they are about. */
  commentDrafts: new Map() as ReadonlyMap<string, string>,

  /** Whoever adds to a history stores the whole list, so it has to be there whether anybody signs in or not. */
  async load(): Promise<void> {
    const [searched, played, drafts] = await Promise.all([
      read('search_history', SearchHistory.fromJson),
      read('game_history', GameHistory.fromJson),
      read('comment_drafts', readDraft),
    ]);
    Object.assign(this, { searchHistoryList: searched, gameHistoryList: played, commentDrafts: new Map(drafts) });
  },
});
