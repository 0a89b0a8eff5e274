import type { VideoModel } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { RankMark } from '@/kit/widgets/marks';
import { ShortVideoCard } from '@/shared/cards/short_video_card';
import styles from './hot_grid.module.css';
import type { HotList } from './hot_list';

/** The ranking as a grid of covers; a tap plays it from there on. */
export function HotGrid({ list }: { list: HotList }) {
  return (
    <PagedListView
      list={list}
      columns={2}
      estimate={299}
      className={styles.grid}
      rowsClassName={styles.rows}
      emptyText="暂无热榜"
      row={(video: VideoModel, at) => (
        <ShortVideoCard video={video} at={at} list={list} mark={<RankMark rank={at + 1} />} />
      )}
    />
  );
}
