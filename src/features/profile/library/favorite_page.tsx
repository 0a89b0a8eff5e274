/*
 * Sets up the favourites: one set of records for videos and one for dramas, each with its own
 * choice, handed to the shared two-tab page that offers the editing.
 */
import { Bookmark } from 'lucide-react';
import { useOwned } from '@/core/state/use_owned';
import { AiDramaRecordList, useDramaRecords } from '@/shared/dramas/ai_drama_record_list';
import { favoriteDramas } from '@/shared/dramas/drama_records';
import { LibraryPage } from './library_page';
import { favouriteVideos } from './video_records';
import { VideoRecordsList } from './video_records_list';

export function FavoritePage() {
  const videos = useOwned(favouriteVideos);
  const dramas = useDramaRecords(favoriteDramas);
  // The heart is on for these rows, since whatever is listed here was kept by the viewer.
  const list = (
    <VideoRecordsList
      liked
      records={videos}
      icon={Bookmark}
      title="已收藏"
      counted="收藏"
      empty={{ title: '暂无收藏', text: '收藏喜欢的视频，方便下次观看' }}
    />
  );
  return (
    <LibraryPage
      title="我的收藏"
      videos={{ choice: videos.choice, view: list }}
      dramas={{ choice: dramas.choice, view: <AiDramaRecordList records={dramas} /> }}
    />
  );
}
