/*
 * Holds the state of the search page: the typed text, the two result tabs, the panel for sorting,
 * and the suggestions and rankings shown before a search. Every search passes through search(),
 * which remembers the words, shows the results and starts both tabs, each in its own order. The
 * text in the field may run ahead of what was searched, so the two are kept apart. Suggestions and
 * rankings load side by side on init and reach the state as their answers come.
 */
import { Application } from '@/core/foundation/event_bus';
import { StopPlayLongVideoEvent } from '@/core/foundation/events';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { OtherAPI } from '@/core/services/api/api_other';
import { SocialAPI } from '@/core/services/api/api_social';
import { VideoAPI } from '@/core/services/api/api_video';
import { BasePageController } from '@/core/state/base_page_controller';
import { rowsOf } from '@/core/utils/rows_of';
import type { ApiAnswer } from '@/domain/api_answer';
import { Tag } from '@/domain/models/tag';
import { User } from '@/domain/models/user';
import { VideoModel } from '@/domain/models/video';
import { TabPosition } from '@/kit/tabs/tab_position';
import { FoundVideos } from '@/shared/searching/found_videos';
import { searchHistory } from '@/shared/searching/search_history';

/** In the order of the panel. */
export const sorts = [
  { value: 'default', label: '默认' },
  { value: 'hot', label: '热门' },
  { value: 'play', label: '播放最多' },
  { value: 'new', label: '最新发布' },
  { value: 'like', label: '点赞最多' },
  { value: 'favorite', label: '收藏最多' },
] as const;

type Sort = (typeof sorts)[number]['value'];

/** One of the two result tabs with its own order. */
export class ResultTab {
  readonly found: FoundVideos;
  /** What the list follows. */
  sort: Sort = 'default';

  constructor(
    readonly label: string,
    long: boolean,
  ) {
    this.found = new FoundVideos(long);
  }
}

interface SearchState {
  text: string;
  /** From the first search on the results stand in the place of the suggestions. */
  isSearched: boolean;
  /**
   * Whether the panel for sorting is open.
   */
  isSorting: boolean;
  /** Highlighted in the panel, for the tab in front. */
  picked: Sort;
  /** Each list is undefined until its answer has come. */
  guessed: readonly Tag[] | undefined;
  isGuessing: boolean;
  hotLongVideos: readonly VideoModel[] | undefined;
  hotShortVideos: readonly VideoModel[] | undefined;
  starUsers: readonly User[] | undefined;
}

const category = { long: -2, short: -1 };
const mostRanked = 50;

/** A refusal has no rows. */
const listed = <T>({ code, data }: ApiAnswer<Record<string, unknown>>, name: string, parse: (row: unknown) => T) =>
  code === 1 ? rowsOf(data?.[name], parse, name) : [];

/**
 * Walks from the end and swaps each place with a random one at or before it, so that every order
 * is equally likely. For three items, place 2 swaps with one of 0 to 2, then place 1 with 0 or 1.
 * It works on a copy because the given list is kept and shuffled again later.
 */
function shuffled<T>(items: readonly T[]): T[] {
  const mixed = [...items];
  for (let last = mixed.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1));
    [mixed[last], mixed[other]] = [mixed[other]!, mixed[last]!];
  }
  return mixed;
}

export class SearchIndexController extends BasePageController<SearchState> {
  readonly pageName = 'SearchIndexPage';
  /**
   * The order matters: the index of the position below picks from this pair, 0 for long and 1 for
   * short.
   */
  readonly tabs = [new ResultTab('长视频', true), new ResultTab('短视频', false)] as const;
  readonly at = new TabPosition();
  /** What the results belong to, whatever is typed meanwhile. */
  private searched: string;
  /**
   * Filled by the first guessAgain and reused after that. While it is empty, each further call
   * asks the service again.
   */
  private allTags: readonly Tag[] = [];

  constructor(private readonly keyword: string) {
    super({
      text: keyword,
      isSearched: keyword !== '',
      isSorting: false,
      picked: 'default',
      guessed: CatalogCache.hotTags.length > 0 ? CatalogCache.hotTags : undefined,
      isGuessing: false,
      hotLongVideos: undefined,
      hotShortVideos: undefined,
      starUsers: undefined,
    });
    this.searched = keyword;
    // A page opened with a keyword starts both tabs here, so onInit has only the history left to
    // write.
    for (const { found } of this.tabs) found.search(keyword);
  }

  get front(): ResultTab {
    return this.tabs[this.at.index.value]!;
  }

  protected override async onInit(): Promise<void> {
    Application.eventBus.fire(new StopPlayLongVideoEvent());
    // The choice in the panel belongs to the tab that was in front when it opened, so a change of
    // tab closes it.
    this.subscriptions.push(this.at.index.subscribe(() => this.set({ isSorting: false })));
    if (this.keyword !== '') void searchHistory.add(this.keyword);
    await Promise.all([this.loadHotTags(), this.loadHotVideos(), this.loadStars()]);
  }

  /** The field's own way to search: everything begins in the usual order. */
  submit(): void {
    if (this.state.text === '') return;
    for (const tab of this.tabs) tab.sort = 'default';
    this.search(this.state.text);
  }

  /**
   * Both tabs search again, each with its own sort. Words from the history or a tag come here
   * directly; only submit resets the orders first.
   */
  search(text: string): void {
    this.searched = text;
    this.set({ text, isSearched: true, isSorting: false });
    void searchHistory.add(text);
    for (const { found, sort } of this.tabs) found.search(text, sort);
  }

  toggleSorting(): void {
    // The choice is taken afresh from the tab in front, which drops one that was picked earlier
    // but not applied.
    this.set({ isSorting: !this.state.isSorting, picked: this.front.sort });
  }

  applySort(): void {
    this.front.sort = this.state.picked;
    // With an emptied field the last searched words are used, and they return to the field: after
    // a search for "cat" and a cleared field, a new order searches "cat" again.
    this.search(this.state.text || this.searched);
  }

  /** Other tags than those in sight, out of all there are. */
  async guessAgain(): Promise<void> {
    if (this.state.isGuessing) return;
    this.set({ isGuessing: true });
    if (this.allTags.length === 0) this.allTags = listed(await OtherAPI.getTagList(), 'tags', Tag.fromJson);
    this.set({ guessed: shuffled(this.allTags), isGuessing: false });
  }

  override dispose(): void {
    for (const { found } of this.tabs) found.dispose();
    super.dispose();
  }

  private async loadHotTags(): Promise<void> {
    if (this.state.guessed) return;
    const tags = listed(await OtherAPI.getHotTags(), 'tags', Tag.fromJson);
    // Looked at a second time because guessAgain may have filled the list during the wait; the
    // late hot tags must not replace it.
    if (!this.state.guessed) this.set({ guessed: tags });
  }

  private async loadHotVideos(): Promise<void> {
    const ranked = async (one: number) =>
      listed(await VideoAPI.getTop24H(one), 'list', VideoModel.fromJson).slice(0, mostRanked);
    // The short videos are asked for only after the long ones have arrived, and each list shows as
    // soon as it is there.
    this.set({ hotLongVideos: await ranked(category.long) });
    this.set({ hotShortVideos: await ranked(category.short) });
  }

  private async loadStars(): Promise<void> {
    const stars = listed(await SocialAPI.getFollowTopUsers(), 'user', User.fromJson);
    this.set({ starUsers: stars.slice(0, mostRanked) });
  }
}
