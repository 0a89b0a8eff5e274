import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { HalfRow } from '@/shared/cards/half_row';
import { ShortVideoCard } from '@/shared/cards/short_video_card';
import { PagedListView } from '@/shared/paged/paged_list_view';
import { openVideo } from '@/shared/player/open_video';
import type { FoundVideos } from '@/shared/searching/found_videos';
import { EmptyView } from '@/shared/widgets/status_view';
import styles from './search_results.module.css';

/** What was found of one kind. */
export function SearchResults({ found }: { found: FoundVideos }) {
  const empty = <NothingFound found={found} />;
  if (found.long)
    return (
      <PagedListView list={found} rowsClassName={styles.long} estimate={108} ahead={0.5} empty={empty} row={longRow} />
    );
  return (
    <PagedListView
      list={found}
      columns={2}
      rowsClassName={styles.short}
      estimate={327}
      ahead={0.5}
      empty={empty}
      row={(video: VideoModel, at) => (
        <ShortVideoCard video={video} at={at} list={found} more={() => found.continuation} />
      )}
    />
  );
}

/** Stands there anew after each search, with its word. */
const NothingFound = ({ found }: { found: FoundVideos }) => (
  <EmptyView text={`未能搜索到“${found.keyword}”相关的内容`} />
);

const longRow = (video: VideoModel) => (
  <HalfRow video={video} counts onPress={() => void openVideo(video)}>
    <p className={styles.author}>{video.ext_info.user_name}</p>
    <p>
      {FormatUtils.formatTime(Math.round(video.add_time / 1000))}
      {'  '}
      {FormatUtils.formatNum(video.played)}次播放
    </p>
  </HalfRow>
);
