import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { EdgePull } from './edge_pull';
import type { FooterState } from './kx_refresh_footer';

/** In design units, like the ways that a pull needs. */
export const headerHeight = 60;
const footerTrigger = 50;
const longestRefresh = 30_000;
/** The spinner stays for this long after the work is done. */
const completion = 300;

interface PullOptions {
  /** Without it there is nothing to pull down. */
  onRefresh: (() => Promise<unknown>) | undefined;
  onMore: (() => void) | undefined;
  footer: FooterState | undefined;
  trigger: number;
}

/** Pulled down at its top a list refreshes, pulled up at its end it loads more. */
export function usePullToRefresh(
  view: RefObject<HTMLElement | null>,
  content: RefObject<HTMLElement | null>,
  options: PullOptions,
) {
  const pull = useRef<EdgePull>(undefined);
  const [isRefreshing, setRefreshing] = useState(false);
  /** The end is pulled far enough. */
  const [isEndReady, setEndReady] = useState(false);
  const running = useRef(false);
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });

  const units = () => (view.current!.clientWidth || 393) / 393;

  const refresh = async () => {
    if (running.current || !latest.current.onRefresh) return;
    running.current = true;
    setRefreshing(true);
    pull.current?.settle(headerHeight * units());
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = new Promise((resolve) => {
      timer = setTimeout(resolve, longestRefresh);
    });
    await Promise.race([latest.current.onRefresh(), limit]).catch(() => {});
    clearTimeout(timer);
    PictureLoader.retryFailed();
    await new Promise((resolve) => setTimeout(resolve, completion));
    running.current = false;
    pull.current?.settle(0);
    setRefreshing(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the pull reads what it needs when it needs it.
  useLayoutEffect(() => {
    const one = new EdgePull(view.current!, content.current!, {
      trigger(edge) {
        const { onRefresh, onMore, footer, trigger } = latest.current;
        if (edge === 'top') return onRefresh && !running.current ? trigger * units() : undefined;
        const mayLoad = footer === 'idle' || footer === 'failed' || footer === 'resting';
        return onMore && mayLoad ? footerTrigger * units() : undefined;
      },
      onPull: (edge, _, isEnough) => setEndReady(edge === 'bottom' && isEnough),
      onRelease(edge) {
        if (edge === 'bottom') latest.current.onMore?.();
        else void refresh();
        return edge === 'top' ? headerHeight * units() : 0;
      },
    });
    pull.current = one;
    return () => one.end();
  }, []);

  return { refresh, isRefreshing, isEndReady };
}
