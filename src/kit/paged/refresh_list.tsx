import {
  type ReactNode,
  type Ref,
  type RefObject,
  useContext,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { putsKeyboardAway } from '../forms/put_keyboard_away';
import { type FooterState, KxRefreshFooter } from './kx_refresh_footer';
import { KxRefreshHeader } from './kx_refresh_header';
import { type OuterScroll, OuterScrollContext } from './outer_scroll';
import styles from './refresh_list.module.css';
import { headerHeight, usePullToRefresh } from './use_pull_to_refresh';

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
  const { refresh, isRefreshing, isEndReady } = usePullToRefresh(view, content, { onRefresh, onMore, footer, trigger });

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

  useEndInSight({ end, footer, ahead, onMore: () => onMore?.() }, view);

  return (
    <div ref={view} className={`${styles.view} ${className ?? ''}`} data-list {...putsKeyboardAway}>
      <div ref={content} className={styles.content}>
        {onRefresh && <KxRefreshHeader active={isRefreshing} />}
        {children}
        <div ref={end} className={styles.end}>
          {footer && (
            <KxRefreshFooter
              {...footerOptions}
              state={isEndReady && footer === 'idle' ? 'ready' : footer}
              onRetry={() => onMore?.()}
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
      (changes) => {
        // A long frame brings several at once, of which the last one holds.
        if (changes.at(-1)?.isIntersecting) more.current();
      },
      { root: view.current, rootMargin: `0px 0px ${ahead * 100}% 0px` },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [footer, ahead, end, view]);
}
