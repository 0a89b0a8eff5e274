/*
 * Draws the discovered posts under an intro whose button swaps the batch. The button and the list
 * share one controller: its loading state locks the button and shows the spinner, and its
 * refreshes value seeds WithAd around the rows. A successful exchange scrolls the list to its top;
 * a failed one leaves the position alone and shows a toast.
 */
import { RefreshCw } from 'lucide-react';
import { useCallback, useRef } from 'react';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { Thread } from '@/domain/models/community';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { EmptyView } from '@/kit/widgets/status_view';
import { PostSoon } from '@/shared/cards/skeleton';
import listStyles from '../thread_list/thread_list_page.module.css';
import { CommunityPostCard } from '../widgets/community_post_card';
import { WithAd } from '../widgets/with_ad';
import { DiscoverController } from './discover_controller';
import styles from './feed_intro.module.css';

/** Old posts by chance; a tap brings others. */
export function DiscoverFeed() {
  const controller = useOwned(() => new DiscoverController());
  const list = useRef<RefreshListHandle>(null);
  // Whatever kind of loading is under way counts, so the button is also locked while the list is
  // refreshed by other means.
  const isLoading = useStore(controller, ({ loading }) => loading !== 'none');
  // Read during render without a subscription of its own; the render that follows a change of
  // isLoading picks up the current value.
  const { refreshes } = controller;
  // Keeps its identity until refreshes changes, so a flip of the loading state alone hands the
  // list no new function.
  const draw = useCallback(
    (thread: Thread, index: number) => (
      <WithAd index={index} seed={refreshes}>
        <CommunityPostCard thread={thread} />
      </WithAd>
    ),
    [refreshes],
  );
  const exchange = async () => {
    // The list may be gone by the time the exchange ends, hence the optional chain.
    if (await controller.exchange()) list.current?.element.scrollTo({ top: 0 });
    else ToastService.error('加载失败，请重试');
  };
  const intro = (
    <section className={`${styles.intro} ${styles.discover}`}>
      <div>
        <h2>发现广场·陈年老帖随机翻</h2>
        <p>带你重温帖子早期神仙内容与古早回忆</p>
      </div>
      <button type="button" disabled={isLoading} onClick={() => void exchange()}>
        {isLoading ? <Spinner size={14} /> : <Icon of={RefreshCw} size={14} />}
        换一批
      </button>
      {isLoading && (
        <span className={styles.heard} role="status">
          正在加载新内容
        </span>
      )}
    </section>
  );
  return (
    <PagedListView
      ref={list}
      list={controller}
      row={draw}
      estimate={430}
      className={listStyles.list}
      rowsClassName={listStyles.rows}
      header={intro}
      rowSoon={<PostSoon />}
      empty={<EmptyView text="暂无内容，点击刷新" onTap={() => void controller.refresh()} />}
    />
  );
}
