/*
 * Opens the two-tab page on the liked dramas; the videos' half is a fixed notice without a choice,
 * so it offers no editing.
 */
import { EmptyView } from '@/kit/widgets/status_view';
import { AiDramaRecordList, useDramaRecords } from '@/shared/dramas/ai_drama_record_list';
import { likedDramas } from '@/shared/dramas/drama_records';
import { LibraryPage } from './library_page';

export function MyLikePage() {
  const dramas = useDramaRecords(likedDramas);
  return (
    <LibraryPage
      opensDramas
      title="我的点赞"
      videos={{ view: <EmptyView text="长/短视频点赞记录暂未开放" /> }}
      dramas={{ choice: dramas.choice, view: <AiDramaRecordList records={dramas} /> }}
    />
  );
}
