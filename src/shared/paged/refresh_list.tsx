import {
  type ReactNode,
  type Ref,
  type RefObject,
  useContext,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { useVisibilityNotifier } from '@/core/router/page';
import { EdgePull } from './edge_pull';
import { type FooterState, KxRefreshFooter } from './kx_refresh_footer';
import { KxRefreshHeader } from './kx_refresh_header';
import { type OuterScroll, OuterScrollContext } from './outer_scroll';
import styles from './refresh_list.module.css';

export interface RefreshListHandle {
  /** What scrolls. */
  readonly element: HTMLElement;
  /** Goes to the top and refreshes, as a pull does. */
  requestRefresh(): void;
}

export interface RefreshListProps {
  ref?: Ref<RefreshListHandle>;
  /** Without it the list cannot be pulled. */
  onRefresh?: () => Promise<unknown>;
  /** Loads what follows; called ahead of the end, and by a pull at the end. */
  onMore?: () => void;
  /** What the footer says; without it there is none. */
  footer?: FooterState;
  footerOptions?: { automatic?: boolean; noMoreText?: string; color?: string };
  /** In design units. */
  trigger?: number;
  /** How far before the end `onMore` is called, in heights of the list. */
  ahead?: number;
  className?: string;
  children: ReactNode;
}

const headerHeight = 60;
const footerTrigger = 50;
const longestRefresh = 30_000;
/** The spinner stays for this long after the work is done. */
const completion = 300;

/** A scrolling area that is pulled down to refresh and loads more towards its end. */
export function RefreshList(props: RefreshListProps) {
  const outer = useContext(OuterScrollContext);
  return outer ? <FlowingList {...props} outer={outer} /> : <ScrollingList {...props} />;
}

function ScrollingList({
  ref,
  onRefresh,
  onMore,
  footer,
  footerOptions,
  trigger = headerHeight,
  ahead = 1,
  className,
  children,
}: RefreshListProps) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const end = useRef<HTMLDivElement>(null);
  const pull = useRef<EdgePull>(undefined);
  const [refreshing, setRefreshing] = useState(false);
  const [isReady, setReady] = useState(false);
  const running = useRef(false);
  const latest = useRef({ onRefresh, onMore, footer, trigger });
  useLayoutEffect(() => {
    latest.current = { onRefresh, onMore, footer, trigger };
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

  useImperativeHandle(ref, () => ({
    get element() {
      return view.current!;
    },
    requestRefresh() {
      const { scrollTop, clientHeight } = view.current!;
      // A long way back is not shown whole.
      if (scrollTop > clientHeight * 2) view.current!.scrollTop = clientHeight;
      view.current!.scrollTo({ top: 0, behavior: 'smooth' });
      void refresh();
    },
  }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the pull reads what it needs when it needs it.
  useLayoutEffect(() => {
    const one = new EdgePull(view.current!, content.current!, {
      trigger(edge) {
        const { onRefresh, onMore, footer, trigger } = latest.current;
        if (edge === 'top') return onRefresh && !running.current ? trigger * units() : undefined;
        return onMore && (footer === 'idle' || footer === 'failed') ? footerTrigger * units() : undefined;
      },
      onPull: (edge, _, isEnough) => setReady(edge === 'bottom' && isEnough),
      onRelease(edge) {
        if (edge === 'bottom') latest.current.onMore?.();
        else void refresh();
        return edge === 'top' ? headerHeight * units() : 0;
      },
    });
    pull.current = one;
    return () => one.end();
  }, []);

  useEndInSight({ end, footer, ahead, onMore: () => latest.current.onMore?.() }, view);

  return (
    <div ref={view} className={`${styles.view} ${className ?? ''}`}>
      <div ref={content} className={styles.content}>
        {onRefresh && <KxRefreshHeader active={refreshing} />}
        {children}
        <div ref={end} className={styles.end}>
          {footer && (
            <KxRefreshFooter
              {...footerOptions}
              state={isReady && footer === 'idle' ? 'ready' : footer}
              onRetry={() => latest.current.onMore?.()}
            />
          )}
        </div>
      </div>
    </div>
  );
}

/** The same where the whole page scrolls: what is pulled is the page, which refreshes the list that is seen. */
function FlowingList({
  ref,
  outer,
  onRefresh,
  onMore,
  footer,
  footerOptions,
  ahead = 1,
  className,
  children,
}: RefreshListProps & { outer: OuterScroll }) {
  const end = useRef<HTMLDivElement>(null);
  const isVisible = useVisibilityNotifier();
  const latest = useRef({ onRefresh, onMore });
  useLayoutEffect(() => {
    latest.current = { onRefresh, onMore };
  });
  useImperativeHandle(ref, () => outer.handle(), [outer]);
  useEffect(() => outer.join({ isVisible, refresh: async () => latest.current.onRefresh?.() }), [outer, isVisible]);
  useEndInSight({ end, footer, ahead, onMore: () => latest.current.onMore?.() }, outer.view);

  return (
    <div className={`${styles.flowing} ${className ?? ''}`}>
      {children}
      <div ref={end} className={styles.end}>
        {footer && <KxRefreshFooter {...footerOptions} state={footer} onRetry={() => latest.current.onMore?.()} />}
      </div>
    </div>
  );
}

interface End {
  end: RefObject<HTMLElement | null>;
  footer: FooterState | undefined;
  ahead: number;
  onMore: () => void;
}

/** Looks again whenever the footer changes its state: a short page may leave the end in sight. */
function useEndInSight({ end, footer, ahead, onMore }: End, view: RefObject<HTMLElement | null>): void {
  const more = useRef(onMore);
  more.current = onMore;
  useEffect(() => {
    if (footer !== 'idle') return;
    const observer = new IntersectionObserver(
      ([change]) => {
        if (change?.isIntersecting) more.current();
      },
      { root: view.current, rootMargin: `0px 0px ${ahead * 100}% 0px` },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [footer, ahead, end, view]);
}
