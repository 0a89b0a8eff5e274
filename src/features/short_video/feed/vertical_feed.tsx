/*
 * Draws the items of a feed as a vertical pager and hands the viewer's gestures back to the feed's
 * controller. The items and the chosen index come from the controller's own store; loading,
 * failure and end come from the store of its list. A pull beyond either edge turns into a refresh,
 * a notice or another load. While there are no items, an error, an empty view or a waiting view
 * takes the pager's place.
 */
import { type ReactNode, useCallback, useEffect } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { useLookAgain } from '@/core/router/use_renewal';
import { useStore } from '@/core/state/use_store';
import { useRowsOfViewer } from '@/kit/paged/use_rows_of_viewer';
import type { PagerEdge } from '@/kit/sliding/pager_motion';
import { VerticalPager } from '@/kit/sliding/vertical_pager';
import { ToastService } from '@/kit/toast/toast_service';
import { Spinner } from '@/kit/widgets/spinner';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { useFilmKeys } from '@/shared/player/controls/use_film_keys';
import { AdPage } from '../film/film_ad';
import { VideoPage } from '../film/video_page';
import { type FeedController, hasFilm } from './feed_controller';
import type { FeedItem } from './feed_items';
import styles from './vertical_feed.module.css';

interface VerticalFeedProps {
  feed: FeedController;
  label: string;
  /** Pulled down on its first video, it starts over; a list that was opened at one of its videos does not. */
  refreshes?: boolean;
  empty?: ReactNode;
}

const keyOf = (item: FeedItem) => item.key;

/** Full-screen videos one below the other. It plays while it is seen. */
export function VerticalFeed({ feed, label, refreshes, empty }: VerticalFeedProps) {
  const { items, index } = useStore(feed);
  const { loading, failure, ended } = useStore(feed.list, ({ loading, failure, ended }) => ({
    loading,
    failure,
    ended,
  }));
  const visibility = useVisibilityNotifier();
  useRowsOfViewer(feed.list);
  useLookAgain(feed.lookAgain);

  // Called once by hand before subscribing, follow tells the feed the present visibility without
  // waiting for a change.
  useEffect(() => {
    const follow = () => feed.setVisible(visibility.value);
    follow();
    const stop = visibility.subscribe(follow);
    // Loads only when the list is both idle and empty: a feed that is mounted again keeps its
    // videos, and a load under way is not started twice.
    if (feed.list.state.loading === 'none' && feed.list.state.items.length === 0) void feed.refresh();
    return () => {
      stop();
      // A feed that is taken off the screen counts as unseen, even if the page around it is still
      // visible.
      feed.setVisible(false);
    };
  }, [feed, visibility]);

  useFilmKeys(feed);

  // Stays the same function for as long as the feed does, so that drawing this component again
  // does not hand the pager a new one.
  const page = useCallback(
    (item: FeedItem, isChosen: boolean) =>
      item.kind === 'video' ? (
        <VideoPage video={item.video} controller={feed.controllerOf(item)} />
      ) : (
        <AdPage ad={item.ad} controller={hasFilm(item) ? feed.controllerOf(item) : undefined} isChosen={isChosen} />
      ),
    [feed],
  );

  const pull = (edge: PagerEdge) => {
    if (edge === 'top') {
      if (refreshes) void feed.refresh();
    } else if (feed.list.state.ended) ToastService.show('已经是最后一个视频了');
    else {
      // Read before the new attempt starts, so the words tell how the last one went: after a
      // failure the notice appears and the load is tried again right away.
      const { failure, loading } = feed.list.state;
      if (failure !== undefined) ToastService.show('网络不给力，暂时没有更多视频');
      else if (loading === 'more') ToastService.show('正在加载更多视频');
      void feed.loadByHand();
    }
  };

  // A failure is looked at before the end, and with neither of them the waiting view shows, also
  // before the first load has begun.
  if (items.length === 0) {
    return (
      <div className={styles.state}>
        {failure !== undefined ? (
          <ErrorView text={failure} retry={() => void feed.refresh()} />
        ) : ended ? (
          (empty ?? <EmptyView text="暂无视频" />)
        ) : (
          <FilmOnItsWay />
        )}
      </div>
    );
  }
  return (
    <div className={styles.feed}>
      <VerticalPager
        label={label}
        items={items}
        keyOf={keyOf}
        index={index}
        onChoose={(chosen) => feed.choose(chosen)}
        onPull={pull}
        onAim={feed.column.aim}
        page={page}
      />
      {loading === 'refresh' && (
        <div className={styles.refreshing} role="status" aria-label="刷新中">
          <Spinner size={22} />
        </div>
      )}
    </div>
  );
}
