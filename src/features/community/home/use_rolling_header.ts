import { type RefObject, useLayoutEffect } from 'react';
import type { TabPosition } from '@/shared/tabs/tab_position';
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
 * back with it. The lists begin below the whole of it, at `--under`.
 */
export function useRollingHeader({ page, header, rolling }: Parts, at: TabPosition): void {
  useLayoutEffect(() => {
    const [ground, bar] = [page.current!, header.current!];
    const listening = new AbortController();
    const roll = (top: number) => {
      bar.style.transform = `translateY(${-Math.min(Math.max(top, 0), rolling.current!.offsetHeight)}px)`;
    };
    const shown = () => ground.querySelector(`[role="tabpanel"]:not([inert]) .${lists.list}`);
    ground.addEventListener('scroll', ({ target }) => target === shown() && roll((target as Element).scrollTop), {
      capture: true,
      passive: true,
      signal: listening.signal,
    });
    // Another tab may stand at another place; its list is there once the panel is.
    const stop = at.subscribe(() => {
      if (at.value === at.index.value) requestAnimationFrame(() => roll(shown()?.scrollTop ?? 0));
    });
    const size = new ResizeObserver(() => ground.style.setProperty('--under', `${bar.offsetHeight}px`));
    size.observe(bar);
    return () => {
      listening.abort();
      stop();
      size.disconnect();
    };
  }, [page, header, rolling, at]);
}
