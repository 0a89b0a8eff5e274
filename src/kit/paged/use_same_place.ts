import { type RefObject, useLayoutEffect, useRef } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import type { PagedList } from './paged_list';
import { rowsInSight } from './rows';

type AnyList = Pick<PagedList<unknown>, 'refreshes' | 'restarts' | 'subscribe'> & {
  state: { items: readonly unknown[]; loading: string };
};

interface Seen {
  name: string;
  next: string | undefined;
  top: number;
}

const viewOf = (place: HTMLElement) => place.closest('[data-list]');
const topOf = (row: Element) => row.getBoundingClientRect().top;
const nameOf = (row: Element | null | undefined) => (row as HTMLElement | null | undefined)?.dataset.row;
const nextOf = (row: Element) =>
  nameOf(row.nextElementSibling ?? row.parentElement!.nextElementSibling?.firstElementChild);
const find = (place: HTMLElement, name: string) => place.querySelector(`[data-row="${CSS.escape(name)}"]`);

/** The rows in sight; none while the first one is among them, since what comes above that one is to be seen. */
function look(place: HTMLElement | null): Seen[] {
  const view = place && viewOf(place);
  if (!view) return [];
  const { top, bottom } = view.getBoundingClientRect();
  const rows = rowsInSight(place).filter((row) => {
    const its = row.getBoundingClientRect();
    return its.bottom > top && its.top < bottom;
  });
  if (rows[0] === place.firstElementChild?.firstElementChild) return [];
  return rows.map((row) => ({ name: nameOf(row)!, next: nextOf(row), top: topOf(row) }));
}

/** Rows that come above what somebody reads do not move it: a finger may be on its way there. */
export function useSamePlace(list: AnyList, place: RefObject<HTMLElement | null>): void {
  const isVisible = useVisibilityNotifier();
  const seen = useRef<Seen[]>([]);
  const restarts = useRef(list.restarts);
  useLayoutEffect(() => {
    let { refreshes } = list;
    let { items } = list.state;
    return list.subscribe(() => {
      const { state } = list;
      if (state.items === items) return;
      const isMoved = state.items.length >= items.length && items.some((item, at) => item !== state.items[at]);
      // A list that starts over is read from its top, and one beside the list in sight may scroll with it.
      seen.current = isMoved && refreshes === list.refreshes && isVisible.value ? look(place.current) : [];
      ({ refreshes } = list);
      ({ items } = state);
    });
  }, [list, place, isVisible]);
  useLayoutEffect(() => {
    const { current } = place;
    const before = seen.current;
    seen.current = [];
    if (!current) return;
    // Others are read from their top.
    if (restarts.current !== list.restarts && list.state.loading !== 'refresh') {
      restarts.current = list.restarts;
      viewOf(current)?.scrollTo(0, 0);
    }
    for (const { name, next, top } of before) {
      const row = find(current, name);
      // One that stands elsewhere now, such as a film that was watched again, has left its neighbour.
      if (!row || nextOf(row) !== next) continue;
      const by = topOf(row) - top;
      if (Math.abs(by) >= 1) viewOf(current)!.scrollTop += by;
      return;
    }
  });
}
