/*
 * Shows a set of video records as a paged list with a summary line above it and the bar for
 * choosing below. The list supplies the rows and their number, the choice tells whether editing is
 * on and what is chosen, and the summary switches between the two figures. An empty list offers a
 * way to discover videos instead.
 */
import type { LucideIcon } from 'lucide-react';
import { useCallback } from 'react';
import { goDiscover } from '@/core/router/go';
import { useStore } from '@/core/state/use_store';
import type { VideoModel } from '@/domain/models/video';
import { ChoiceBar } from '@/kit/choosing/choice_bar';
import { ChoosableRow } from '@/kit/choosing/choosable_row';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { IconBox } from '@/kit/widgets/icon_box';
import { EmptyView } from '@/kit/widgets/status_view';
import { LibraryVideoCard } from './library_video_card';
import type { VideoRecords } from './video_records';
import styles from './video_records_list.module.css';

interface VideoRecordsListProps {
  records: VideoRecords;
  icon: LucideIcon;
  /** Over the rows, and what so many of them are called. */
  title: string;
  counted: string;
  empty: { title: string; text: string };
  /** A heart on the cover. */
  liked?: boolean;
}

export function VideoRecordsList({ records, icon, title, counted, empty, liked }: VideoRecordsListProps) {
  const { list, choice } = records;
  // The count covers loaded rows, not the service's total. With 20 rows and more to come the
  // summary says 20 with a note that these are the loaded ones; the note goes once the list has
  // ended.
  const { count, ended } = useStore(list, (state) => ({ count: state.items.length, ended: state.ended }));
  const { editing, chosen } = useStore(choice);
  // Keeps its identity while the choice and liked stay the same, so ticking a row or turning
  // editing on doesn't hand the list a new row function.
  const row = useCallback(
    (video: VideoModel) => (
      <ChoosableRow choice={choice} id={video.hash} label={video.title} className={styles.row}>
        <LibraryVideoCard video={video} liked={liked} />
      </ChoosableRow>
    ),
    [choice, liked],
  );
  return (
    <>
      <PagedListView
        list={list}
        row={row}
        estimate={268}
        rowsClassName={styles.rows}
        summarySoon={<div className={styles.header} />}
        summary={
          count > 0 && (
            <div className={styles.header}>
              <IconBox of={icon} hue="var(--brand-text)" size={32} />
              <b>{title}</b>
              {editing ? (
                <em>已选 {chosen.size} 条</em>
              ) : (
                <span>
                  {count} 条{counted}
                  {!ended && '（已加载）'}
                </span>
              )}
            </div>
          )
        }
        empty={<EmptyView text={empty.title} note={empty.text} action={{ text: '去发现', run: goDiscover }} />}
      />
      <ChoiceBar choice={choice} />
    </>
  );
}
