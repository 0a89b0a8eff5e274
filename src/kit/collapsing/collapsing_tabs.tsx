import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import { OuterScroll, OuterScrollContext } from '../paged/outer_scroll';
import { RefreshList, type RefreshListHandle } from '../paged/refresh_list';
import { type Tab, TabBar } from '../tabs/tab_bar';
import { TabPanels } from '../tabs/tab_panels';
import type { TabPosition } from '../tabs/tab_position';
import styles from './collapsing.module.css';
import { PanelPlaces } from './panel_places';

interface CollapsingTabsProps {
  at: TabPosition;
  tabs: readonly Tab[];
  /** Scrolls away; its `--y` says how far, in design units. */
  header: ReactNode;
  /** Draws what belongs to a tab when it first comes into sight, such as a `PagedListView`. */
  panel: (index: number) => ReactNode;
  /** A bar lies on the header, and the tabs stop below it. */
  underBar?: boolean;
  /** The tabs and what follows lie on the header like a sheet. */
  sheet?: boolean;
  /** Refreshes what the header shows, beside the list that is seen. */
  onRefresh?: () => Promise<unknown>;
  /** Told when the tabs have reached their place, and when they leave it. */
  onPinned?: (isPinned: boolean) => void;
  /** For the row of tabs. */
  className?: string;
}

const keyOfTab = ({ id, label }: Tab) => id ?? label;

/**
 * A header that scrolls away, tabs that stay, and a list for each. The page scrolls as one; lists inside need no
 * scrolling area of their own, and each keeps its place.
 */
export function CollapsingTabs({
  at,
  tabs,
  header,
  panel,
  underBar,
  sheet,
  onRefresh,
  onPinned,
  className = '',
}: CollapsingTabsProps) {
  const list = useRef<RefreshListHandle>(null);
  const top = useRef<HTMLDivElement>(null);
  const mark = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const panels = useRef<HTMLDivElement>(null);
  const places = useRef<PanelPlaces>(undefined);
  const index = useValue(at.index);
  const pinned = useRef(onPinned);
  pinned.current = onPinned;
  const [outer] = useState(
    () =>
      new OuterScroll(
        {
          get current() {
            return list.current!.element;
          },
        },
        () => list.current!,
      ),
  );

  useLayoutEffect(() => {
    const view = list.current!.element;
    const tabBar = bar.current!;
    const barHeight = () => Number.parseFloat(getComputedStyle(tabBar).top) || 0;
    const parts = { view, mark: mark.current!, panels: panels.current!.querySelector('[role="tabpanel"]')! };
    const own = new PanelPlaces(at, { ...parts, panels: parts.panels.parentElement!, bar: barHeight });
    places.current = own;
    let isPinned = false;
    const scroll = () => {
      top.current!.style.setProperty('--y', String((view.scrollTop * 393) / (view.clientWidth || 393)));
      if (isPinned === view.scrollTop >= own.pin) return;
      isPinned = !isPinned;
      tabBar.toggleAttribute('data-pinned', isPinned);
      pinned.current?.(isPinned);
    };
    // A short list leaves room enough for the tabs to reach their place.
    const measure = () => {
      const least = view.clientHeight - barHeight() - tabBar.offsetHeight;
      panels.current!.style.minHeight = `${Math.max(0, least)}px`;
    };
    const size = new ResizeObserver(measure);
    for (const one of [view, tabBar]) size.observe(one);
    view.addEventListener('scroll', scroll, { passive: true });
    return () => {
      own.end();
      size.disconnect();
      view.removeEventListener('scroll', scroll);
    };
  }, [at]);

  useLayoutEffect(() => places.current?.choose(index), [index]);

  return (
    <RefreshList ref={list} onRefresh={async () => Promise.all([onRefresh?.(), outer.refresh()])}>
      <div ref={top}>{header}</div>
      <div ref={mark} className={sheet ? styles.overlap : undefined} />
      <div
        ref={bar}
        className={`${styles.tabs} ${underBar ? styles.underBar : ''} ${sheet ? styles.sheet : ''} ${className}`}
      >
        <TabBar at={at} tabs={tabs} />
      </div>
      <div ref={panels} className={styles.panels}>
        <OuterScrollContext value={outer}>
          <TabPanels at={at} items={tabs} keyOf={keyOfTab} panel={(_, place) => panel(place)} flowing />
        </OuterScrollContext>
      </div>
    </RefreshList>
  );
}
