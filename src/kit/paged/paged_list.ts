import { reasonOf } from '@/core/errors/reason_of';
import { Freshness, type Matter } from '@/core/state/changes';
import { Store } from '@/core/state/notifier';
import { eachOnce, identify, identityOf } from '@/domain/identity';
import { hasWaited } from '../widgets/use_lateness';
import { seekNews } from './seek_news';

/**
 * One page of the service's answer, or the text that says why there is none. A page without rows is the last one unless
 * it `goesOn`: the service's own rows were none that this list shows.
 */
export type PageAnswer<T, Cursor> = { items: T[]; next: Cursor | undefined; goesOn?: boolean } | { failure: string };

export interface PagedState<T> {
  items: readonly T[];
  /** `first` until something can be shown; a refresh leaves the old rows standing. */
  loading: 'none' | 'first' | 'refresh' | 'more';
  /** Why the last load gave nothing. */
  failure: string | undefined;
  ended: boolean;
  /** The last pages brought nothing new: others are asked for when somebody wants them. */
  rests: boolean;
}

interface PagedOptions<T, Cursor> {
  /** Asks for the page after the cursor, the first one without; for one page, since the list itself looks further. */
  load: (cursor: Cursor | undefined) => Promise<PageAnswer<T, Cursor>>;
  key: (item: T) => string | number;
  /** What its rows tell of: when that changes, the list is renewed. */
  shows?: readonly Matter[];
}

/** An answer without the rows that were removed while it was on its way. */
interface Arrived<T, Cursor> {
  rows: T[];
  next: Cursor | undefined;
  isEnd: boolean;
  rests?: boolean;
}

/** For so many milliseconds rows may stand in the place of others that are on their way. */
export const aMoment = 400;

/** Whatever a load waits for, its list does not wait longer. */
const longestLoad = 30_000;

/** The rows of a `last_id` or `page` list, from its first page to its end. */
export class PagedList<T, Cursor = number> extends Store<PagedState<T>> {
  private cursor: Cursor | undefined;
  /** Raised by every start-over, so that an answer to an earlier one is dropped. */
  private round = 0;
  private renewals = 0;
  /** For each answer on its way, what was removed meanwhile: it does not come back with it. */
  private readonly removed = new Set<((item: T) => boolean)[]>();
  private readonly freshness: Freshness;
  /** The view that showed it has gone. */
  private isLeft = false;
  /** How many times the rows were replaced by others. */
  refreshes = 0;
  /** How many times others were asked for. */
  restarts = 0;

  constructor(private readonly options: PagedOptions<T, Cursor>) {
    super({ items: [], loading: 'none', failure: undefined, ended: false, rests: false });
    this.freshness = new Freshness(options.shows);
  }

  readonly keyOf = (item: T): string | number => identityOf(item, this.options.key(item));

  /** A view shows it from now on; answers the function that ends that. */
  enter(): () => void {
    this.isLeft = false;
    return () => {
      this.isLeft = true;
    };
  }

  /** Starts over; replaces whatever is loading. Resolves to whether it worked. */
  refresh(): Promise<boolean> {
    return this.startOver(undefined);
  }

  private async startOver(failure: string | undefined): Promise<boolean> {
    const round = ++this.round;
    this.set({ loading: this.state.items.length > 0 ? 'refresh' : 'first', failure, rests: false });
    const isWanted = () => round === this.round && !this.disposed;
    const answer = await this.seek(undefined, [], isWanted);
    if (!isWanted()) return false;
    if ('failure' in answer) {
      this.set({ loading: 'none', failure: answer.failure });
      return false;
    }
    this.refreshes++;
    this.show([], answer);
    return true;
  }

  /** What its rows tell of has changed since they were loaded, or they could not be loaded. */
  get isStale(): boolean {
    return this.freshness.isStale;
  }

  /** Renews a stale list, and leaves any other as it is. */
  readonly lookAgain = (): void => {
    if (this.isStale) void this.renew();
  };

  /**
   * Renews the first page unasked, under the eyes of somebody who may have read on: the rows below it stay as long as
   * they still follow, and loading further goes on meanwhile.
   */
  async renew(): Promise<boolean> {
    const { items, loading, failure } = this.state;
    if (items.length === 0 || loading === 'refresh') {
      this.set({ ended: false });
      return this.startOver(failure);
    }
    const { round } = this;
    const renewal = ++this.renewals;
    const isWanted = () => round === this.round && renewal === this.renewals && !this.disposed;
    const answer = await this.seek(undefined, [], isWanted);
    if (!isWanted() || 'failure' in answer) return false;
    const below = answer.isEnd ? undefined : this.rowsBelow(answer.rows);
    if (below) {
      this.set({ items: eachOnce([...answer.rows, ...below], this.options.key) });
      return true;
    }
    // What is on its way would follow rows that are gone.
    this.round++;
    this.show([], answer);
    return true;
  }

  /** The present rows after the last one that is in both; undefined when the two have nothing in common. */
  private rowsBelow(fresh: readonly T[]): T[] | undefined {
    const { items } = this.state;
    const places = new Map(items.map((item, place) => [this.keyOf(item), place]));
    const last = fresh.findLast((item) => places.has(this.keyOf(item)));
    return last && items.slice(places.get(this.keyOf(last))! + 1);
  }

  /** Starts over with others: the former rows stand until these are there, though not longer than a moment. */
  async restart(): Promise<boolean> {
    this.set({ ended: false });
    this.restarts++;
    const answer = this.refresh();
    const { round } = this;
    const giveWay = () => {
      if (round !== this.round) return;
      hasWaited();
      this.set({ items: [], loading: this.state.loading === 'refresh' ? 'first' : 'none' });
    };
    const timer = setTimeout(giveWay, aMoment);
    const worked = await answer;
    clearTimeout(timer);
    if (!worked) giveWay();
    return worked;
  }

  async loadMore(): Promise<boolean> {
    if (this.state.loading !== 'none' || this.state.ended) return false;
    if (this.state.items.length === 0 && !this.state.rests) return this.refresh();
    const round = this.round;
    this.set({ loading: 'more', failure: undefined, rests: false });
    const isWanted = () => round === this.round && !this.disposed;
    const answer = await this.seek(this.cursor, this.state.items, isWanted);
    if (!isWanted()) return false;
    if ('failure' in answer) {
      this.set({ loading: 'none', failure: answer.failure });
      return false;
    }
    this.show(this.state.items, answer);
    return true;
  }

  /** Puts rows made on this phone at the top. */
  prepend(...items: T[]): void {
    const listed = new Set(this.state.items.map(this.keyOf));
    this.set({ items: [...items.filter((item) => !listed.has(this.keyOf(item))), ...this.state.items] });
  }

  /** A list that loses its last loaded row looks for those that follow. */
  remove(test: (item: T) => boolean): void {
    const { items, loading, ended } = this.state;
    const kept = items.filter((item) => !test(item));
    for (const meanwhile of this.removed) meanwhile.push(test);
    if (kept.length === items.length) return;
    this.set({ items: kept });
    if (kept.length === 0 && loading === 'none' && !ended) void this.refresh();
  }

  removeKeys(keys: ReadonlySet<string | number>): void {
    this.remove((item) => keys.has(this.keyOf(item)));
  }

  replace(change: (item: T) => T): void {
    this.set({ items: this.state.items.map(change) });
  }

  clear(): void {
    this.round++;
    this.cursor = undefined;
    this.set({ items: [], loading: 'none', failure: undefined, ended: true, rests: false });
  }

  /** The first page from here on that holds more than these rows. */
  private async seek(from: Cursor | undefined, known: readonly T[], isWanted: () => boolean) {
    const keys = new Set(known.map(this.keyOf));
    const isKnown = (row: T) => keys.has(this.keyOf(row));
    let cursor = from;
    const { page, rests } = await seekNews(
      async () => {
        const answer = await this.ask(cursor);
        if (!('failure' in answer)) cursor = answer.next;
        return answer;
      },
      (answer) => !('failure' in answer) && !answer.isEnd && answer.rows.every(isKnown) && isWanted() && !this.isLeft,
    );
    return 'failure' in page ? page : { ...page, rests };
  }

  private async ask(cursor: Cursor | undefined): Promise<Arrived<T, Cursor> | { failure: string }> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = new Promise<PageAnswer<T, Cursor>>((resolve) => {
      timer = setTimeout(() => resolve({ failure: '网络连接超时' }), longestLoad);
    });
    const removed: ((item: T) => boolean)[] = [];
    this.removed.add(removed);
    if (cursor === undefined) this.freshness.asked();
    try {
      const answer = await Promise.race([this.options.load(cursor), limit]);
      if ('failure' in answer) return this.failed(cursor, answer.failure);
      const { items, next, goesOn } = answer;
      return {
        rows: identify(items, this.options.key).filter((item) => !removed.some((test) => test(item))),
        next,
        isEnd: (items.length === 0 && !goesOn) || next === undefined || next === 0 || next === cursor,
      };
    } catch (error) {
      return this.failed(cursor, reasonOf(error));
    } finally {
      clearTimeout(timer);
      this.removed.delete(removed);
    }
  }

  private failed(cursor: Cursor | undefined, failure: string): { failure: string } {
    if (cursor === undefined) this.freshness.failed();
    return { failure };
  }

  private show(before: readonly T[], { rows, next, isEnd, rests = false }: Arrived<T, Cursor>): void {
    this.cursor = next;
    const items = eachOnce([...before, ...rows], this.options.key);
    this.set({ items, loading: 'none', failure: undefined, ended: isEnd, rests });
  }
}
