import { reasonOf } from '@/core/errors/reason_of';
import { Store } from '@/core/state/notifier';

/** One page of the service's answer, or the text that says why there is none. */
export type PageAnswer<T, Cursor> = { items: T[]; next: Cursor | undefined } | { failure: string };

export interface PagedState<T> {
  items: readonly T[];
  /** `first` until something can be shown; a refresh leaves the old rows standing. */
  loading: 'none' | 'first' | 'refresh' | 'more';
  /** Why the last load gave nothing. */
  failure: string | undefined;
  ended: boolean;
}

interface PagedOptions<T, Cursor> {
  /** Asks for the page after the cursor, the first one without. */
  load: (cursor: Cursor | undefined) => Promise<PageAnswer<T, Cursor>>;
  key: (item: T) => string | number;
}

/** Whatever a load waits for, its list does not wait longer. */
const longestLoad = 30_000;

/** The rows of a `last_id` or `page` list, from its first page to its end. */
export class PagedList<T, Cursor = number> extends Store<PagedState<T>> {
  private cursor: Cursor | undefined;
  private keys = new Set<string | number>();
  /** Raised by every start-over, so that an answer to an earlier one is dropped. */
  private round = 0;
  /** What was removed while an answer was on its way does not come back with it. */
  private removed: ((item: T) => boolean)[] = [];
  /** How many times the rows were replaced by others. */
  refreshes = 0;

  constructor(private readonly options: PagedOptions<T, Cursor>) {
    super({ items: [], loading: 'none', failure: undefined, ended: false });
  }

  get keyOf(): (item: T) => string | number {
    return this.options.key;
  }

  /** Starts over; replaces whatever is loading. Resolves to whether it worked. */
  refresh(): Promise<boolean> {
    return this.startOver(0, undefined);
  }

  /**
   * Starts over unasked, in sight of somebody who may have read on: the new rows come once there are as many as before,
   * and the last failure stands until then.
   */
  renew(): Promise<boolean> {
    return this.startOver(this.state.items.length, this.state.failure);
  }

  private async startOver(least: number, failure: string | undefined): Promise<boolean> {
    const round = ++this.round;
    this.removed = [];
    this.set({ loading: this.state.items.length > 0 ? 'refresh' : 'first', failure });
    let answer = await this.ask(undefined);
    while (round === this.round && !('failure' in answer) && answer.next && answer.items.length < least) {
      const { items, next } = answer;
      answer = await this.ask(next);
      if ('failure' in answer) break;
      const isEnd = answer.items.length === 0 || answer.next === next;
      answer = { items: [...items, ...answer.items], next: isEnd ? undefined : answer.next };
    }
    if (round !== this.round || this.disposed) return false;
    if ('failure' in answer) {
      this.set({ loading: 'none', failure: answer.failure });
      return false;
    }
    this.keys = new Set();
    this.cursor = undefined;
    if (least === 0) this.refreshes++;
    this.take(answer, []);
    return true;
  }

  /** Starts over with nothing to show until the first rows are there. */
  restart(): Promise<boolean> {
    this.clear();
    this.set({ ended: false });
    return this.refresh();
  }

  async loadMore(): Promise<boolean> {
    if (this.state.loading !== 'none' || this.state.ended) return false;
    if (this.state.items.length === 0) return this.refresh();
    const round = this.round;
    this.removed = [];
    this.set({ loading: 'more', failure: undefined });
    const answer = await this.ask(this.cursor);
    if (round !== this.round || this.disposed) return false;
    if ('failure' in answer) {
      this.set({ loading: 'none', failure: answer.failure });
      return false;
    }
    this.take(answer, this.state.items);
    return true;
  }

  /** Puts rows made on this phone at the top. */
  prepend(...items: T[]): void {
    const fresh = items.filter((item) => !this.keys.has(this.options.key(item)));
    for (const item of fresh) this.keys.add(this.options.key(item));
    this.set({ items: [...fresh, ...this.state.items] });
  }

  /** A list that loses its last loaded row looks for those that follow. */
  remove(test: (item: T) => boolean): void {
    const { items, loading, ended } = this.state;
    const kept = items.filter((item) => !test(item));
    if (loading !== 'none') this.removed.push(test);
    if (kept.length === items.length) return;
    this.keys = new Set(kept.map(this.options.key));
    this.set({ items: kept });
    if (kept.length === 0 && loading === 'none' && !ended) void this.refresh();
  }

  removeKeys(keys: ReadonlySet<string | number>): void {
    this.remove((item) => keys.has(this.options.key(item)));
  }

  replace(change: (item: T) => T): void {
    this.set({ items: this.state.items.map(change) });
  }

  clear(): void {
    this.round++;
    this.keys.clear();
    this.cursor = undefined;
    this.set({ items: [], loading: 'none', failure: undefined, ended: true });
  }

  private async ask(cursor: Cursor | undefined): Promise<PageAnswer<T, Cursor>> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = new Promise<PageAnswer<T, Cursor>>((resolve) => {
      timer = setTimeout(() => resolve({ failure: '网络连接超时' }), longestLoad);
    });
    try {
      return await Promise.race([this.options.load(cursor), limit]);
    } catch (error) {
      return { failure: reasonOf(error) };
    } finally {
      clearTimeout(timer);
    }
  }

  private take(answer: { items: T[]; next: Cursor | undefined }, before: readonly T[]): void {
    const fresh = answer.items.filter((item) => {
      const key = this.options.key(item);
      return !this.removed.some((test) => test(item)) && !this.keys.has(key) && this.keys.add(key);
    });
    const stands = answer.next === undefined || answer.next === 0 || answer.next === this.cursor;
    this.cursor = answer.next;
    this.set({
      items: [...before, ...fresh],
      loading: 'none',
      failure: undefined,
      ended: answer.items.length === 0 || stands,
    });
  }
}
