/*
 * Draws the viewer's own dramas as rows in two ways: records that can be chosen and removed, and
 * purchases that can only be opened. For the first, a page makes one `DramaRecords` through the
 * hook and hands it to the list component, so the rows, the choice bar and an edit button
 * elsewhere on the page share the same choice. Purchases have no choice and keep a bare paged list
 * in their own state.
 */
import { useCallback, useState } from 'react';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { useOwned } from '@/core/state/use_owned';
import { AiDramaBuyRecord, type AiDramaRecord } from '@/domain/models/ai_drama/records';
import { ChoiceBar } from '@/kit/choosing/choice_bar';
import { ChoosableRow } from '@/kit/choosing/choosable_row';
import { AiDramaNav } from './ai_drama_nav';
import { AiDramaPagedView } from './ai_drama_paged_view';
import styles from './ai_drama_record_list.module.css';
import { dramaPages } from './drama_pages';
import type { DramaRecords } from './drama_records';
import { DramaRowCard } from './drama_row_card';
import { DramaRowSoon } from './drama_skeleton';
import { aiDramaFormatTime } from './drama_texts';

const rowHeight = 124;

/** Makes the records of a page: `useDramaRecords(favoriteDramas)`. An `EditButton` for its `choice` begins the choosing. */
export function useDramaRecords<T extends AiDramaRecord>(create: () => DramaRecords<T>): DramaRecords<T> {
  // The records hold a list and a choice that must be disposed of, so they are made through
  // `useOwned` and not in the render itself.
  const records = useOwned(create);
  return records;
}

/** The viewer's favourite, watched or liked dramas, one a line; they can be chosen and removed. */
export function AiDramaRecordList<T extends AiDramaRecord>({ records }: { records: DramaRecords<T> }) {
  // Keeps the same function from render to render until other `records` are passed.
  const row = useCallback(
    (record: T) => {
      const { drama } = record;
      // Both may be missing. Without `metaOf` the card gets undefined and falls back to its line
      // of heat and episodes; with it, subtitle and meta share the last line.
      const { subtitleOf, metaOf } = records.options;
      return (
        <ChoosableRow choice={records.choice} id={drama.id} label={drama.title} className={styles.row}>
          <DramaRowCard
            framed={false}
            drama={drama}
            subtitle={subtitleOf?.(record)}
            meta={metaOf?.(record)}
            inlineMetadata={metaOf !== undefined}
            testId={`ai_drama_record_${drama.id}`}
            onTag={(name) => void AiDramaNav.toTagOf(drama, name)}
            onPress={() => void records.options.open(drama)}
          />
        </ChoosableRow>
      );
    },
    [records],
  );
  return (
    <>
      <AiDramaPagedView
        list={records.list}
        row={row}
        estimate={rowHeight}
        emptyText={records.options.emptyText}
        rowSoon={<DramaRowSoon />}
      />
      <ChoiceBar choice={records.choice} />
    </>
  );
}

const boughtRow = (record: AiDramaBuyRecord) => {
  // Without a time this is '', and `meta` becomes '' too. Only undefined would bring back the
  // card's default, so the last line stays empty instead of showing the heat.
  const time = aiDramaFormatTime(record.lastBuySeconds);
  return (
    <DramaRowCard
      drama={record.drama}
      subtitle={AiDramaBuyRecord.boughtLabel(record)}
      meta={time && `最近购买 ${time}`}
      onPress={() => void AiDramaNav.toPlayer(record.drama)}
    />
  );
};

/** The dramas of which the viewer has bought something. */
export function AiDramaBuyList() {
  // The initialiser keeps later renders from building a new list and losing the pages already
  // loaded.
  const [list] = useState(() =>
    dramaPages({
      fetchPage: AiDramaApiRepository.getMyBuy,
      parseItem: AiDramaBuyRecord.tryParse,
      keyOf: ({ drama }) => drama.id,
      shows: ['purchases'],
    }),
  );
  return (
    <AiDramaPagedView
      list={list}
      row={boughtRow}
      estimate={rowHeight}
      emptyText="还没有购买过 AI短剧"
      rowSoon={<DramaRowSoon />}
    />
  );
}
