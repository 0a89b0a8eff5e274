import { createContext, type RefObject } from 'react';
import type { ValueNotifier } from '@/core/state/notifier';
import type { RefreshListHandle } from './refresh_list';

interface InnerList {
  isVisible: ValueNotifier<boolean>;
  refresh: () => Promise<unknown>;
}

/** What scrolls around lists that have no scrolling area of their own. */
export class OuterScroll {
  private readonly lists = new Set<InnerList>();

  constructor(
    readonly view: RefObject<HTMLElement | null>,
    readonly handle: () => RefreshListHandle,
  ) {}

  /** Answers the function that ends it. */
  join(list: InnerList): () => void {
    this.lists.add(list);
    return () => this.lists.delete(list);
  }

  /** Refreshes what is seen. */
  async refresh(): Promise<void> {
    await Promise.all([...this.lists].filter(({ isVisible }) => isVisible.value).map(({ refresh }) => refresh()));
  }
}

export const OuterScrollContext = createContext<OuterScroll | undefined>(undefined);
