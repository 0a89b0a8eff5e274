/*
 * Sets up the watch history for videos and dramas and hands both to the shared two-tab page, which
 * removes entries through their choices.
 */
import { History } from 'lucide-react';
import type { RouteProps } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { AiDramaRecordList, useDramaRecords } from '@/shared/dramas/ai_drama_record_list';
import { watchedDramas } from '@/shared/dramas/drama_records';
import { LibraryPage } from './library_page';
import { watchedVideos } from './video_records';
import { VideoRecordsList } from './video_records_list';

export function PlayRecordPage({ args }: RouteProps<'/my/playrecord'>) {
  const videos = useOwned(watchedVideos);
  const dramas = useDramaRecords(watchedDramas);
  const list = (
    <VideoRecordsList
      records={videos}
      icon={History}
      title="最近观看"
      counted="记录"
      empty={{ title: '暂无播放记录', text: '快去发现精彩内容吧' }}
    />
  );
  // The dramas come first just for the media argument 'aiDrama'; with other or absent arguments
  // the page opens on the videos.
  return (
    <LibraryPage
      title="播放记录"
      opensDramas={args?.media === 'aiDrama'}
      videos={{ choice: videos.choice, view: list }}
      dramas={{ choice: dramas.choice, view: <AiDramaRecordList records={dramas} /> }}
    />
  );
}
