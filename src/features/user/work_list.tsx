/*
 * Shows one kind of a creator's works, picked by the tab number: 0 for long videos, 1 for short
 * ones, 2 for posts, and whatever is left for dramas. The lists arrive ready in `works`, so the
 * page holds no state of its own and hands the chosen list to a paged view with a function that
 * draws one row. The post and long-video rows need nothing from the props and stand at module
 * level; the short-video row is made inside the page because its card also takes the list.
 */
import { ThumbsUp } from 'lucide-react';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Thread } from '@/domain/models/community';
import type { VideoModel } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Icon } from '@/kit/widgets/icon';
import { Figures } from '@/kit/widgets/rows';
import { HalfRow } from '@/shared/cards/half_row';
import { ShortVideoCard } from '@/shared/cards/short_video_card';
import { PostSoon, RowSoon } from '@/shared/cards/skeleton';
import { DramaGrid } from '@/shared/dramas/ai_drama_paged_view';
import { UserAvatar } from '@/shared/people/user_avatar';
import { openVideo } from '@/shared/player/open_video';
import { ThreadItem } from '@/shared/threads/thread_item';
import type { UserWorks } from './user_works';
import styles from './work_list.module.css';

const nothing = '未发布过内容';

/** A creator's long videos, short ones, posts or dramas, in this order of tabs. */
export function UserWorkListPage({ works, tab }: { works: UserWorks; tab: number }) {
  const { long, short, threads, dramas } = works;
  if (tab === 0)
    return (
      <PagedListView
        list={long}
        rowsClassName={styles.rows}
        estimate={108}
        emptyText={nothing}
        row={longRow}
        rowSoon={<RowSoon look="half" />}
      />
    );
  // `more` is a function so that the continuation is read when the card calls it, not when the row
  // is drawn.
  if (tab === 1)
    return (
      <PagedListView
        list={short}
        columns={2}
        rowsClassName={styles.cells}
        estimate={327}
        emptyText={nothing}
        row={(video: VideoModel, at) => (
          <ShortVideoCard
            video={video}
            at={at}
            list={short}
            more={() => short.continuation}
            note={<Author video={video} />}
          />
        )}
      />
    );
  if (tab === 2)
    return (
      <PagedListView
        list={threads}
        rowsClassName={styles.rows}
        estimate={320}
        emptyText={nothing}
        row={threadRow}
        rowSoon={<PostSoon />}
      />
    );
  return <DramaGrid list={dramas} rowsClassName={styles.rows} emptyText="暂无上传的短剧" />;
}

const threadRow = (thread: Thread) => <ThreadItem thread={thread} />;

/**
 * `add_time` is divided by 1000 and rounded before formatting, so 1700000000499 goes in as
 * 1700000000.
 */
const longRow = (video: VideoModel) => (
  <HalfRow video={video} onPress={() => void openVideo(video)}>
    <p>{FormatUtils.formatTime(Math.round(video.add_time / 1000))}</p>
    <Figures className={styles.counts}>
      <span>{FormatUtils.formatNum(video.played)}播放</span>
      <span>{FormatUtils.formatNum(video.ext_info.like_count)}点赞</span>
      <span>{FormatUtils.formatNum(video.ext_info.favorites_count)}收藏</span>
    </Figures>
  </HalfRow>
);

/**
 * A component of its own, because it calls a hook and the `row` callback that places it is a plain
 * function.
 */
function Author({ video: { hash, ext_info } }: { video: VideoModel }) {
  const { user_id, user_name } = ext_info;
  // The count comes from the store of likes under the video's hash, with `ext_info` handed in,
  // while the long rows print `like_count` as it was loaded.
  const { count: likes } = useLikes(marks.likedVideo(hash), ext_info);
  return (
    <p className={styles.author}>
      <UserAvatar size={24} id={user_id} />
      <b>{user_name}</b>
      <Icon of={ThumbsUp} size={14} />
      {FormatUtils.formatNum(likes)}
    </p>
  );
}
