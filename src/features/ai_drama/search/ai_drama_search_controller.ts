/*
 * Holds the state of the search page: the text, the history, the topics, the guesses and what was
 * found. The constructor starts three loads that do not wait for each other, and each fills its
 * own part of the state. A search puts a new paged list into found, and an emptied field takes it
 * away. The controller owns that list and disposes of it when another takes its place or when it
 * is disposed itself.
 */
import { AiDramaApiRepository, longestKeyword } from '@/core/services/api/api_ai_drama';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaTag } from '@/domain/models/ai_drama/tag';
import type { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';
import { showRecommended } from '@/shared/dramas/recommended_dramas';
import { AiDramaSearchHistory } from './drama_search_history';

/** What a part of the page holds: undefined while it is on its way. */
type Loaded<T> = readonly T[] | 'failed' | undefined;

interface SearchState {
  text: string;
  history: readonly string[];
  topics: Loaded<AiDramaTag>;
  guess: Loaded<AiDrama>;
  /** What was found; undefined while the page shows its beginning. */
  found: PagedList<AiDrama> | undefined;
  /** Also the same words once more begin anew. */
  searches: number;
}

const mostTopics = 8;

/** Looks for dramas by words and topics. */
export class AiDramaSearchController extends Store<SearchState> {
  private readonly questions = new Questions();

  constructor() {
    super({ text: '', history: [], topics: undefined, guess: undefined, found: undefined, searches: 0 });
    // The loaded history is set only if counts() still agrees by then. remember and clearHistory
    // use the same questions, so that a slow first load does not overwrite what they have set
    // since.
    const counts = this.questions.ask();
    void AiDramaSearchHistory.load().then((history) => counts() && this.set({ history }));
    void this.loadTopics();
    void this.loadGuess();
  }

  /** An empty field leads back to the beginning. */
  type(text: string): void {
    this.set({ text });
    // The text is kept as typed, but spaces alone already count as empty.
    if (text.trim() === '') this.show(undefined);
  }

  /** By words, or by the topic of that name. */
  search(given: string, tagId?: number): void {
    const text = given.trim();
    if (text === '') return;
    // Spreading counts code points, so an emoji such as 😀 counts as 1 where length would give 2. A
    // topic is exempt, since its name is not sent as a keyword.
    if (tagId === undefined && [...text].length > longestKeyword) {
      ToastService.show(`关键词最多${longestKeyword}个字符`);
      return;
    }
    this.set({ text });
    // Not awaited: the results need not wait for the history to be saved.
    void this.remember(text);
    // A topic is searched by its id with an empty keyword, while its name still goes into the
    // field and the history. Chosen from the history later, that name is searched as plain words.
    const keyword = tagId === undefined ? text : '';
    this.show(pagesOfDramas((page) => AiDramaApiRepository.search(keyword, page, tagId)));
  }

  readonly clearHistory = (): void => {
    // Comes first, so that a load or save still on its way does not bring the old words back on
    // screen.
    this.questions.outdate();
    this.set({ history: [] });
    void AiDramaSearchHistory.clear();
  };

  readonly loadTopics = async (): Promise<void> => {
    this.set({ topics: undefined });
    const { code, data } = await AiDramaApiRepository.getTags();
    // Any code but 1 is a failure; an empty list is not, and the page tells the two apart.
    this.set({ topics: code === 1 ? AiDramaTag.parseList(data).slice(0, mostTopics) : 'failed' });
  };

  readonly loadGuess = async (): Promise<void> => {
    this.set({ guess: undefined });
    const isKnown = await showRecommended(
      (guess) => this.set({ guess }),
      () => !this.disposed,
    );
    if (!isKnown) this.set({ guess: 'failed' });
  };

  override dispose(): void {
    this.state.found?.dispose();
    super.dispose();
  }

  private show(found: PagedList<AiDrama> | undefined): void {
    // The old list is disposed of before the state lets go of it. The count grows on each call,
    // and the page uses it as the key of its grid.
    this.state.found?.dispose();
    this.set({ found, searches: this.state.searches + 1 });
  }

  private async remember(text: string): Promise<void> {
    const counts = this.questions.ask();
    const history = await AiDramaSearchHistory.add(text);
    if (counts()) this.set({ history });
  }
}
