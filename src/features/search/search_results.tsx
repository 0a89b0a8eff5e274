/*
 * Shows the videos that one FoundVideos holds: long ones as rows in a single column, short ones as
 * cards in two. Both views load through the same kind of paged list and share the notice for an
 * empty result.
 */
import type { VideoModel } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { EmptyView } from '@/kit/widgets/status_view';
import { FilmRow } from '@/shared/cards/half_row';
import { ShortVideoCard } from '@/shared/cards/short_video_card';
import { RowSoon } from '@/shared/cards/skeleton';
import type { FoundVideos } from '@/shared/searching/found_videos';
import styles from './search_results.module.css';

/** What was found of one kind. */
export function SearchResultPage({ found }: { found: FoundVideos }) {
  const empty = <NothingFound found={found} />;
  if (found.long)
    return (
      <PagedListView
        list={found}
        rowsClassName={styles.long}
        estimate={108}
        ahead={0.5}
        empty={empty}
        row={longRow}
        rowSoon={<RowSoon look="half" />}
      />
    );
  // A short card also gets its place and the list it stands in. The continuation is passed as a
  // function, so it is read when the card asks for it and not when the row is drawn.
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

const longRow = (video: VideoModel) => <FilmRow video={video} />;
