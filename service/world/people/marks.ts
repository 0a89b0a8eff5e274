export interface Mark<K> {
  key: K;
  time: number;
  /** Grows with every mark: a cursor that survives removals. */
  order: number;
}

/** Someone's marks on things, by key: likes, favourites, follows, purchases, what was watched. */
export class Marks<K> {
  private readonly marks = new Map<K, Mark<K>>();
  private lastOrder = 0;

  has(key: K): boolean {
    return this.marks.has(key);
  }

  get(key: K): Mark<K> | undefined {
    return this.marks.get(key);
  }

  /** Gives true when the mark was not there; an old one moves to the front. */
  add(key: K, time = Date.now()): boolean {
    const isNew = !this.marks.delete(key);
    this.marks.set(key, { key, time, order: ++this.lastOrder });
    return isNew;
  }

  remove(key: K): boolean {
    return this.marks.delete(key);
  }

  clear(): void {
    this.marks.clear();
  }

  get size(): number {
    return this.marks.size;
  }

  newestFirst(): Mark<K>[] {
    return [...this.marks.values()].reverse();
  }
}
