import { useEffect, useState } from 'react';
import type { PageProps } from '@/core/router/page';
import { useStore } from '@/core/state/use_store';
import { countWithMark, useMark } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { RowsSkeleton } from '@/shared/cards/skeleton';
import { VideoRow } from '@/shared/cards/video_row';
import { PagedListView } from '@/shared/paged/paged_list_view';
import { openVideo } from '@/shared/player/open_video';
import { Mark } from '@/shared/widgets/marks';
import { Scaffold } from '@/shared/widgets/scaffold';
import styles from './channel_module_video_page.module.css';
import { ModuleVideosController } from './module_videos_controller';

const Row = ({ video }: { video: VideoModel }) => {
  const { user_name, is_like, like_count } = video.ext_info;
  const likes = countWithMark(like_count, is_like, useMark(`liked video ${video.hash}`, is_like));
  return (
    <VideoRow
      video={video}
      width={184}
      height={104}
      size={1}
      likes={video.played > 0 ? likes : 0}
      mark={video.price > 0 && <Mark look="amber">付费</Mark>}
      onPress={() => void openVideo(video)}
    >
      <div>
        <p className={styles.line}>{user_name}</p>
        <p className={styles.line}>
          {FormatUtils.formatTime(Math.round(video.add_time / 1000))}
          {'  '}
          {FormatUtils.formatNum(video.played)}次播放
        </p>
      </div>
    </VideoRow>
  );
};

const drawRow = (video: VideoModel) => <Row video={video} />;

/** Everything that one floor of a channel holds. */
export function ChannelModuleVideoPage({ args }: PageProps<unknown>) {
  const [controller] = useState(() => new ModuleVideosController(args));
  useEffect(() => () => controller.dispose(), [controller]);
  const { name, countLabel } = useStore(controller);
  return (
    <Scaffold
      scrolls={false}
      title={
        <span className={styles.title}>
          {name}
          {countLabel && <small>{countLabel}</small>}
        </span>
      }
    >
      <PagedListView
        list={controller.videos}
        row={drawRow}
        trigger={20}
        ahead={0.5}
        estimate={104}
        className={styles.list}
        rowsClassName={styles.rows}
        loading={<RowsSkeleton />}
      />
    </Scaffold>
  );
}
