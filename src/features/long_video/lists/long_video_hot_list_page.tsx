/*
 * Shows the day's ranking of long videos below two entries that lead to the rankings over thirty
 * days. The page owns the paged list that `rankingOf` makes and lets `drawRanked` turn each video
 * and its index into a row. The entries only navigate; the rankings behind them are loaded by
 * their own pages.
 */
import { Clock, Heart, type LucideIcon, Trophy } from 'lucide-react';
import { useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import type { PlainRoute } from '@/core/router/routes';
import { useOwned } from '@/core/state/use_owned';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { Icon } from '@/kit/widgets/icon';
import { Heading } from '@/kit/widgets/rows';
import { RowSoon } from '@/shared/cards/skeleton';
import styles from './hot_list.module.css';
import { drawRanked } from './hot_list_item';
import { rankingOf } from './ranking';

interface EntryProps {
  title: string;
  note: string;
  icon: LucideIcon;
  /**
   * Also the name of a class in the style sheet, looked up as `styles[look]`, so a new look needs
   * a class of the same name there.
   */
  look: 'red' | 'orange';
  route: PlainRoute;
}

const Entry = ({ title, note, icon, look, route }: EntryProps) => (
  <button type="button" className={styles.entry} onClick={() => void navigator.push(route)}>
    <span>
      <b>{title}</b>
      <small>{note}</small>
    </span>
    <span className={`${styles.symbol} ${styles[look]}`}>
      <Icon of={icon} size={20} />
    </span>
  </button>
);

/**
 * Stands in the list's header, apart from the videos, so it takes no place in the ranking.
 */
const Head = () => (
  <div className={styles.head}>
    <div className={styles.entries}>
      <Entry title="历史热榜" note="30天综合排行" icon={Trophy} look="red" route="/hotlist_total" />
      <Entry title="点赞榜" note="30天点赞排行" icon={Heart} look="orange" route="/hotlist_thumbup" />
    </div>
    <div className={styles.daily}>
      <Heading>日综合榜</Heading>
      <span>
        <Icon of={Clock} size={12} />
        每日0点更新
      </span>
    </div>
  </div>
);

/** The day's ranking, and the ways to those of the month. */
export function LongVideoHotListPage() {
  // The ranking comes as one page without a next cursor, so scrolling to the end loads nothing
  // more.
  const videos = useOwned(() => rankingOf('getTop24H'));
  const list = useRef<RefreshListHandle>(null);
  useRefreshOnTap(list);
  return (
    <PagedListView
      ref={list}
      list={videos}
      row={drawRanked}
      header={<Head />}
      estimate={100}
      rowsClassName={styles.rows}
      rowSoon={<RowSoon look="ranked" />}
      emptyText="暂无热门内容"
    />
  );
}
