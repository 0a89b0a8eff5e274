/*
 * Shows the videos of a category, with a bar of tags above them if the category has any. The
 * chosen tag lives in the page and goes down to the list, which builds a controller for exactly
 * that category and tag. The controller supplies the videos, and `arrange` groups them into the
 * rows that are drawn.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { PageProps } from '@/core/router/page';
import type { LongVideoCategory } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { EmptyView } from '@/kit/widgets/status_view';
import { PairSoon } from '@/shared/cards/skeleton';
import { allTags, type CardRow, cardRows, firstOf } from '../channel/card_rows';
import { ChannelTagBar } from '../channel/channel_tag_bar';
import { LongVideoItem } from '../channel/long_video_item';
import { VideoListController } from './video_list_controller';

/** A category that is no channel: its videos without end, and its tags where it has some. */
export function VideoListPage({ args: category }: PageProps<LongVideoCategory>) {
  const [tag, setTag] = useState(allTags);
  const tags = [allTags, ...category.tags];
  // The key mounts a new list for each tag. Without it the old controller would stay, since it is
  // made only once, and go on showing the former tag's videos.
  return (
    <>
      {category.tags.length > 0 && <ChannelTagBar tags={tags} selectedTag={tag} onTagSelected={setTag} />}
      <VideoList key={tag} category={category} tag={tag} />
    </>
  );
}

function VideoList({ category, tag }: { category: LongVideoCategory; tag: string }) {
  const [{ videos }] = useState(() => new VideoListController(category, tag));
  // React calls `cardRows` once as the initialiser and keeps what it returns, so `arrange` stays
  // the same function for as long as the list is mounted.
  const [arrange] = useState(cardRows);
  const list = useRef<RefreshListHandle>(null);
  useRefreshOnTap(list);
  // The list was made here and not by an owner hook, so it has to be disposed of by hand on
  // unmounting.
  useEffect(() => () => videos.dispose(), [videos]);
  // Stays the same function until the tag or category changes, so a plain render doesn't hand the
  // list a new way to draw its rows.
  const draw = useCallback(
    (row: CardRow, index: number) => (
      <LongVideoItem row={row} index={index} selectedTag={tag} categoryTags={category.tags} />
    ),
    [tag, category],
  );
  return (
    <PagedListView
      ref={list}
      list={videos}
      arrange={arrange}
      keyOf={firstOf}
      row={draw}
      trigger={20}
      estimate={179}
      rowSoon={<PairSoon />}
      empty={<EmptyView text="暂无内容，去别的地方看看吧" onTap={() => void videos.refresh()} />}
    />
  );
}
