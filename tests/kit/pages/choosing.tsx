/*
 * Shows a paged list whose rows can be chosen and removed, with a small service held in memory
 * behind it. The list and the choice are made together and share the rows, so a removal shows in
 * whatever is loaded next.
 */
import { useState } from 'react';
import type { VideoModel } from '@/domain/models/video';
import { Choice } from '@/kit/choosing/choice';
import { ChoiceBar, EditButton } from '@/kit/choosing/choice_bar';
import { ChoosableRow } from '@/kit/choosing/choosable_row';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Scaffold } from '@/kit/widgets/scaffold';
import { VideoCard } from '@/shared/cards/video_card';
import styles from './kit.module.css';
import { video } from './lists';

/** A list of nine rows in pages of four; the service refuses to remove number 9. */
function library() {
  let rows = [1, 2, 3, 4, 5, 6, 7, 8, 9].map(video);
  const list = new PagedList<VideoModel>({
    key: ({ id }) => id,
    // The cursor is the last id given out: 0 gives 1 to 4, then 4 gives 5 to 8, then 8 gives 9.
    // After that items is empty and next undefined. Going by id, it skips nothing when earlier
    // rows are removed.
    async load(cursor = 0) {
      const items = rows.filter(({ id }) => id > cursor).slice(0, 4);
      return { items, next: items.at(-1)?.id };
    },
  });
  const choice = new Choice({
    list,
    question: (count) => `确定删除${count}条收藏吗？`,
    // For 8 and 9 only 8 goes, and the answer holds the failure along with the removed ids.
    // Undefined means that all went.
    async remove(ids) {
      const removed = ids.filter((id) => id !== 9);
      rows = rows.filter(({ id }) => !removed.includes(id));
      return removed.length < ids.length ? { failure: '请稍后再试', removed } : undefined;
    },
    clear: {
      question: '确定清空所有收藏吗？',
      async run() {
        rows = [];
        return undefined;
      },
    },
  });
  return { list, choice };
}

export function Choosing() {
  const [{ list, choice }] = useState(library);
  // useState calls the outer function once and keeps the inner one, so the rows get the same
  // function at each drawing.
  const [draw] = useState(() => (one: VideoModel) => (
    <ChoosableRow choice={choice} id={one.id} label={`${one.id} ${one.title}`} className={styles.choosable}>
      <VideoCard look="row" video={one} onPress={() => {}} />
    </ChoosableRow>
  ));
  return (
    <Scaffold title="选择" account scrolls={false} actions={<EditButton choice={choice} />}>
      <PagedListView list={list} row={draw} emptyText="暂无收藏" ahead={0} />
      <ChoiceBar choice={choice} />
    </Scaffold>
  );
}
