import { ChangeNotifier } from './notifier';

/** What a person has at the service, as far as their doings change it. */
export type Matter =
  | 'money'
  | 'orders'
  | 'membership'
  | 'purchases'
  | 'follows'
  | 'likes'
  | 'favourites'
  | 'history'
  | 'comments'
  | 'works'
  | 'messages'
  | 'companions'
  | 'talks'
  | 'tickets'
  | 'profile';

/** Tells when something has changed at the service, and counts how often. */
class Changes extends ChangeNotifier {
  private readonly counts = new Map<Matter, number>();
  private ofAll = 0;
  private readonly underWay = new Set<Promise<unknown>>();

  /** Without matters nobody knows what has changed, so everything may have. */
  tell(matters?: readonly Matter[]): void {
    if (!matters) this.ofAll++;
    for (const matter of matters ?? []) this.counts.set(matter, (this.counts.get(matter) ?? 0) + 1);
    this.notify();
  }

  /** What may end in a change is under way until this is settled. */
  expect(answer: Promise<unknown>): void {
    this.underWay.add(answer);
    void answer.finally(() => this.underWay.delete(answer));
  }

  /** Runs after each of those that are under way now. */
  afterExpected(look: () => void): void {
    for (const answer of this.underWay) void answer.then(look);
  }

  /** Another number whenever one of them has changed. */
  count(matters: readonly Matter[]): number {
    if (matters.length === 0) return 0;
    return matters.reduce((sum, matter) => sum + (this.counts.get(matter) ?? 0), this.ofAll);
  }
}

export const changes = new Changes();

/** Whether what was last asked for still holds. */
export class Freshness {
  private known: number | undefined;

  constructor(private readonly shows: readonly Matter[] = []) {}

  /** The answer to what is asked now will know of every change so far. */
  asked(): void {
    this.known = changes.count(this.shows);
  }

  /** The answer never came. */
  failed(): void {
    this.known = -1;
  }

  get isStale(): boolean {
    return this.known !== undefined && this.known !== changes.count(this.shows);
  }
}
