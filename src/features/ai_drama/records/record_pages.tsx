/*
 * Builds the pages for favourite and for watched dramas from one generic page. They differ in
 * their title and in the function that makes their records. The edit button gets the choice that
 * belongs to the very records the list shows, so both work on the same dramas.
 */
import type { AiDramaRecord } from '@/domain/models/ai_drama/records';
import { EditButton } from '@/kit/choosing/choice_bar';
import { AiDramaRecordList, useDramaRecords } from '@/shared/dramas/ai_drama_record_list';
import { type DramaRecords, favoriteDramas, watchedDramas } from '@/shared/dramas/drama_records';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';

/**
 * The function is passed on uncalled, and useDramaRecords makes the records with it; the pages
 * give a new arrow function on each render.
 */
function RecordPage<T extends AiDramaRecord>({ title, create }: { title: string; create: () => DramaRecords<T> }) {
  const records = useDramaRecords(create);
  return (
    <AiDramaSecondaryScaffold title={title} actions={<EditButton choice={records.choice} />}>
      <AiDramaRecordList records={records} />
    </AiDramaSecondaryScaffold>
  );
}

export const AiDramaFavoritePage = () => <RecordPage title="AI短剧收藏" create={() => favoriteDramas('收藏')} />;

export const AiDramaHistoryPage = () => (
  <RecordPage title="AI短剧观看记录" create={() => watchedDramas('播放记录', '暂无观看记录')} />
);
