import { identityOf } from '@/domain/identity';

/** So many batches without anything new end a list. */
const idleBatches = 2;

/** Tells where a list ends that the service hands out in batches, without a cursor and perhaps without an end. */
export class Batches {
  private seen = new Set<number | string>();
  private idle = 0;
  private count = 0;

  /** The list starts over. */
  begin(): void {
    this.seen = new Set();
    this.idle = 0;
  }

  /** How many of these are new. */
  take(items: readonly { id: number }[]): number {
    const before = this.seen.size;
    for (const item of items) this.seen.add(identityOf(item, item.id));
    const fresh = this.seen.size - before;
    this.idle = fresh > 0 ? 0 : this.idle + 1;
    return fresh;
  }

  get isEmpty(): boolean {
    return this.seen.size === 0;
  }

  /** Stands for a cursor; undefined when no more is to be expected. */
  get next(): number | undefined {
    return this.idle < idleBatches ? ++this.count : undefined;
  }
}
