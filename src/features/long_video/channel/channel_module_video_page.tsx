/*
 * Lists the videos of one channel floor under a title with its name and count. The page's
 * arguments go to a controller, whose state fills the title and whose paged list feeds the rows.
 */
import type { RouteProps } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { VideoModel } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { FilmRow } from '@/shared/cards/half_row';
import { RowSoon } from '@/shared/cards/skeleton';
import styles from './channel_module_video_page.module.css';
import { ModuleVideosController } from './module_videos_controller';

/**
 * Stands outside the component so that the list is given the same function at every render.
 */
const drawRow = (video: VideoModel) => <FilmRow video={video} />;

/** Everything that one floor of a channel holds. */
export function ChannelModuleVideoPage({ args }: RouteProps<'/channel/module_video'>) {
  const controller = useOwned(() => new ModuleVideosController(args));
  // Read from the controller's state, so the title follows when either changes; an empty
  // `countLabel` leaves the small text out.
  const { name, countLabel } = useStore(controller);
  return (
    <Scaffold
      scrolls={false}
      title={
        <span className={styles.title}>
          <Words>{name}</Words>
          {countLabel && <small>{countLabel}</small>}
        </span>
      }
    >
      <PagedListView
        list={controller.videos}
        row={drawRow}
        trigger={20}
        ahead={0.5}
        estimate={108}
        rowSoon={<RowSoon look="half" />}
      />
    </Scaffold>
  );
}
