import { HapticService } from '@/core/services/device/haptic_service';
import { Store } from '@/core/state/notifier';
import { searchHistory } from '@/shared/searching/search_history';
import { FoundPosts, type PostSort } from './found_posts';

interface CommunitySearchState {
  /** In the field. */
  text: string;
  sort: PostSort;
  /** Results stand in the place of the history. */
  isSearched: boolean;
}

/** Searches what is in the field, when it is told to. Further pages belong to the word that was searched. */
export class CommunitySearchController extends Store<CommunitySearchState> {
  readonly found = new FoundPosts();

  constructor(keyword: string) {
    super({ text: keyword, sort: 'default', isSearched: false });
    if (keyword !== '') this.search(keyword);
  }

  /** An empty field leads back to the history. */
  readonly type = (text: string): void => this.set(text === '' ? { text, isSearched: false } : { text });

  readonly search = (text = this.state.text): void => {
    const keyword = text.trim();
    this.set({ text, isSearched: keyword !== '' });
    if (keyword === '') return;
    void searchHistory.add(keyword);
    this.found.search(keyword, this.state.sort);
  };

  readonly changeSort = (sort: PostSort): void => {
    HapticService.selectionClick();
    this.set({ sort });
    this.search();
  };

  override dispose(): void {
    this.found.dispose();
    super.dispose();
  }
}
