/*
 * Holds the two pages for rankings over thirty days, one by overall popularity and one by likes.
 * Both are the same component with a title and the name of a service method, which `rankingOf`
 * calls to fill the list.
 */
import { Search } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { useOwned } from '@/core/state/use_owned';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { RowSoon } from '@/shared/cards/skeleton';
import styles from './hot_list.module.css';
import { drawRanked } from './hot_list_item';
import { rankingOf } from './ranking';

interface RankingPageProps {
  title: string;
  /**
   * Names of methods on the video API, so they can't be changed here alone. The day's ranking is
   * left out, as it has a page of its own.
   */
  ranking: 'getTop30Days' | 'getTopLike30Days';
}

/** A ranking over thirty days. */
function RankingPage({ title, ranking }: RankingPageProps) {
  const videos = useOwned(() => rankingOf(ranking));
  const search = (
    <IconButton label="搜索" onClick={() => void navigator.push('/search')}>
      <Icon of={Search} size={22} />
    </IconButton>
  );
  return (
    <Scaffold title={title} scrolls={false} actions={search}>
      <PagedListView
        list={videos}
        row={drawRanked}
        estimate={100}
        rowsClassName={styles.rows}
        rowSoon={<RowSoon look="ranked" />}
      />
    </Scaffold>
  );
}

/**
 * Each page fixes its ranking, so the list made on mounting never has to follow a changed one.
 */
export const HotListTotalPage = () => <RankingPage title="历史热榜" ranking="getTop30Days" />;

export const HotListThumbupPage = () => <RankingPage title="点赞榜" ranking="getTopLike30Days" />;
