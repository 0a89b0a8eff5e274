/*
 * Lists the threads of the hot board as post cards, below a head with the ranking shortcuts and a
 * title. One ThreadListController supplies the rows, the actions for pulling and reloading, and
 * the seed that WithAd gets for each row.
 */
import { Flame, TrendingUp } from 'lucide-react';
import { useCallback } from 'react';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { hotBoard } from '@/data/repositories/thread_list_repository';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Icon } from '@/kit/widgets/icon';
import { PostSoon } from '@/shared/cards/skeleton';
import { ThreadListController, type ThreadRow } from '../thread_list/thread_list_controller';
import styles from '../thread_list/thread_list_page.module.css';
import { CommunityPostCard } from '../widgets/community_post_card';
import { WithAd } from '../widgets/with_ad';
import own from './hot_list.module.css';
import { CommunityRankShortcuts } from './rank_shortcuts';

/**
 * Takes no props and reads no state, so it does not depend on what the list has loaded.
 */
const Head = () => (
  <>
    <CommunityRankShortcuts />
    <div className={own.head}>
      <span className={own.flame}>
        <Icon of={Flame} size={20} filled />
      </span>
      <div>
        <h2>动态热榜</h2>
        <p>本日综合数据排行</p>
      </div>
      <Icon of={TrendingUp} size={20} className={own.rising} />
    </div>
  </>
);

/** The day's posts that people talk about, below the ways to the three rankings. */
export function ThreadHotListPage() {
  const controller = useOwned(() => new ThreadListController(hotBoard));
  // adSeed belongs to the controller's own state, not to its rows, so this subscription is what
  // re-renders the page for a new seed.
  const { adSeed } = useStore(controller);
  // A new adSeed makes a new draw function, which brings the seed to the rows; left out of the
  // dependencies, they would keep being drawn with the old one.
  const draw = useCallback(
    ({ thread }: ThreadRow, index: number) => (
      <WithAd index={index} seed={adSeed}>
        <CommunityPostCard thread={thread} />
      </WithAd>
    ),
    [adSeed],
  );
  return (
    <PagedListView
      list={controller.rows}
      row={draw}
      onPull={controller.forget}
      estimate={430}
      className={styles.list}
      rowsClassName={styles.rows}
      header={<Head />}
      rowSoon={<PostSoon />}
      emptyText="暂无热门帖子"
      emptyAction={{ text: '刷新', run: controller.reload }}
    />
  );
}
