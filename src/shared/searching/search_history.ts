/*
 * Keeps the searched words in `LocalHistoryStore` and passes each change on to
 * `SearchHistoryManager` and `LocalStorage`. Adding, removing and clearing each hand a new array
 * to `put`; subscribers are told through the watch on the store, not by these methods.
 */
import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { SearchHistoryManager } from '@/core/reserved/search_history_manager';
import { ChangeNotifier } from '@/core/state/notifier';
import { watch } from '@/core/state/watched';
import { LocalStorage } from '@/core/storage/local_storage';
import type { SearchHistory } from '@/domain/models/search_history';
import { phone } from '@/platform/phone';

/** What was searched on this device, newest first; all searches but that of the dramas share it. */
class SearchHistoryList extends ChangeNotifier {
  constructor() {
    super();
    // Another account brings a list of its own.
    watch(LocalHistoryStore, () => this.notify());
  }

  get all(): readonly SearchHistory[] {
    return LocalHistoryStore.searchHistoryList;
  }

  async add(keyword: string): Promise<void> {
    // Leaves out an earlier entry of exactly this keyword, so with a and b stored, adding b gives
    // b, a. The filter's fresh array also lets `sort` reorder in place without touching the stored
    // list.
    const others = this.all.filter((one) => one.keyword !== keyword);
    await Promise.all([
      SearchHistoryManager.addHistory(keyword),
      this.put([{ keyword, date: phone.now() }, ...others.sort((a, b) => b.date - a.date)]),
    ]);
  }

  async remove(keyword: string): Promise<void> {
    await Promise.all([
      SearchHistoryManager.removeHistory(keyword),
      this.put(this.all.filter((one) => one.keyword !== keyword)),
    ]);
  }

  async clear(): Promise<void> {
    await Promise.all([SearchHistoryManager.clearHistory(), this.put([])]);
  }

  private async put(list: readonly SearchHistory[]): Promise<void> {
    // Set before the await, so `all` is up to date while saving still runs; a failed save does not
    // take it back.
    LocalHistoryStore.searchHistoryList = list;
    await LocalStorage.save('search_history', JSON.stringify(list));
  }
}

export const searchHistory = new SearchHistoryList();
