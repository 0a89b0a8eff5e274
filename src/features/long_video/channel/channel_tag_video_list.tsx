/*
 * Shows the videos of one channel under one tag as a paged list of cards. A controller owned by
 * the component loads the videos, `arrange` groups them into rows, and `draw` turns a row into a
 * `LongVideoItem`. Pulling the list also fires a `RefreshChannelTabsEvent`, which the home page's
 * controller answers by fetching the tabs again.
 */
import { useCallback, useRef, useState } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { RefreshChannelTabsEvent } from '@/core/foundation/events';
import type { PageProps } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { EmptyView } from '@/kit/widgets/status_view';
import { PairSoon } from '@/shared/cards/skeleton';
import { type CardRow, cardRows, firstOf } from './card_rows';
import styles from './long_video_channel_page.module.css';
import { LongVideoItem } from './long_video_item';
import { TagVideosController } from './tag_videos_controller';

interface ChannelTagVideoListProps {
  channelId: number;
  tag: string;
  categoryTags: readonly string[];
  /** The service has taken this content down. */
  onContentRemoved: () => void;
}

/** The videos of a channel that carry one tag. Another tag is another list. */
export function ChannelTagVideoList({ args }: PageProps<ChannelTagVideoListProps>) {
  const { channelId, tag, categoryTags, onContentRemoved } = args;
  // The controller keeps the channel and tag it was built with in readonly fields, so a list for
  // another tag needs another controller.
  const controller = useOwned(() => new TagVideosController(channelId, tag, onContentRemoved));
  // `cardRows` is handed over uncalled: React runs it for the first render and keeps what it
  // returns, so `arrange` stays the same function while the list is mounted.
  const [arrange] = useState(cardRows);
  const list = useRef<RefreshListHandle>(null);
  useRefreshOnTap(list);
  const draw = useCallback(
    (row: CardRow, index: number) => (
      <LongVideoItem row={row} index={index} selectedTag={tag} categoryTags={categoryTags} />
    ),
    [tag, categoryTags],
  );
  return (
    <PagedListView
      ref={list}
      list={controller.videos}
      arrange={arrange}
      keyOf={firstOf}
      row={draw}
      onPull={() => Application.eventBus.fire(new RefreshChannelTabsEvent())}
      trigger={20}
      rowsClassName={styles.cards}
      estimate={179}
      rowSoon={<PairSoon />}
      empty={<EmptyView text="内容准备中，请稍后刷新" onTap={() => void controller.videos.refresh()} />}
    />
  );
}
