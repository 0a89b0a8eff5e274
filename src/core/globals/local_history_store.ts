import type { GameHistory } from '@/domain/models/game';
import type { SearchHistory } from '@/domain/models/search_history';

/** What was searched and played on this device; those who change a list store it. */
export const LocalHistoryStore = {
  searchHistoryList: [] as readonly SearchHistory[],
  gameHistoryList: [] as readonly GameHistory[],
};
