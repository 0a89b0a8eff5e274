import { type RefObject, useLayoutEffect } from 'react';
import type { TabPosition } from '@/kit/tabs/tab_position';
import lists from '../thread_list/thread_list_page.module.css';

interface Parts {
  /** Holds the header and, under it, the lists. */
  page: RefObject<HTMLElement | null>;
  header: RefObject<HTMLElement | null>;
  /** The upper part of the header, which goes away. */
  rolling: RefObject<HTMLElement | null>;
}

/**
 * A header that lies over the lists of several tabs: its upper part leaves with the list that is scrolled and comes
 * back with it, and while the tabs are swiped it stands between the places that both lists want. The lists begin
 * below the whole of it, at `--under`.
 */
export function useRollingHeader({ page, header, rolling }: Parts, at: TabPosition): void {
  useLayoutEffect(() => {
    const [ground, bar] = [page.current!, header.current!];
    const listening = new AbortController();
    let most = 0;
    let shown = 0;
    const roll = () => {
      const panels = ground.querySelectorAll('[role="tabpanel"]');
      let gone = 0;
      for (const place of new Set([Math.floor(at.value), Math.ceil(at.value)])) {
        const scrolled = panels[place]?.querySelector(`.${lists.list}`)?.scrollTop ?? 0;
        gone += at.share(place) * Math.min(Math.max(scrolled, 0), most);
      }
      if (gone === shown) return;
      shown = gone;
      bar.style.transform = `translateY(${-gone}px)`;
    };
    const stop = at.subscribe(roll);
    ground.addEventListener('scroll', roll, { capture: true, passive: true, signal: listening.signal });
    const size = new ResizeObserver(() => {
      most = rolling.current!.offsetHeight;
      // On the lists alone: everything that inherits it is styled anew.
      (bar.previousElementSibling as HTMLElement).style.setProperty('--under', `${bar.offsetHeight}px`);
      roll();
    });
    size.observe(bar);
    return () => {
      listening.abort();
      stop();
      size.disconnect();
    };
  }, [page, header, rolling, at]);
}
