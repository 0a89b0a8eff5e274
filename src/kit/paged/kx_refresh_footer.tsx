import { Spinner } from '../widgets/spinner';
import styles from './refresh_list.module.css';

/** `ready` when letting go would load, `resting` when only a tap or a pull does. */
export type FooterState = 'idle' | 'ready' | 'loading' | 'failed' | 'resting' | 'ended';

export const moreText = '加载更多';

interface KxRefreshFooterProps {
  state: FooterState;
  /** For a list that loads by itself: shows the loading row in place of the hints to pull. */
  automatic?: boolean;
  noMoreText?: string;
  color?: string;
  onRetry?: () => void;
}

/** The last row of a list: what comes next, or that nothing does. */
export function KxRefreshFooter({
  state,
  automatic = true,
  noMoreText = '暂无更多数据',
  color,
  onRetry,
}: KxRefreshFooterProps) {
  const isLoading = state === 'loading' || (automatic && (state === 'idle' || state === 'ready'));
  return (
    <div className={styles.footer} style={{ color }} role="status">
      {isLoading && (
        <>
          <Spinner size={15} brand />
          用力加载中...
        </>
      )}
      {!isLoading && state === 'idle' && '上拉加载更多'}
      {!isLoading && state === 'ready' && '松开加载更多'}
      {state === 'failed' && (
        <button type="button" onClick={onRetry}>
          网络出错啦
          <img src="/images/emoji/25.png" alt="" />
        </button>
      )}
      {state === 'resting' && (
        <button type="button" className={styles.more} onClick={onRetry}>
          {moreText}
        </button>
      )}
      {state === 'ended' && noMoreText}
    </div>
  );
}
