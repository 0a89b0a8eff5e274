/*
 * Shows novel chapters as a paged list with a shelf switch and a card of counts. The parts share
 * one NovelHallController: NovelShelves changes its shelf, Novels draws its entries and Brief
 * counts them. NovelHall creates the controller for its board, while Novels and NovelShelves take
 * one from their caller and can so be placed apart.
 */
import type { ReactNode } from 'react';
import { navigator } from '@/core/router/navigator';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { type NovelListEntry, NovelShelf } from '@/data/repositories/novel_repository';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Card } from '@/kit/widgets/rows';
import { Soon } from '@/kit/widgets/skeleton';
import { ThreadItem } from '@/shared/threads/thread_item';
import listStyles from '../thread_list/thread_list_page.module.css';
import { PillTabs } from '../widgets/pill_tabs';
import { WithAd } from '../widgets/with_ad';
import { NovelCard } from './novel_card';
import styles from './novel_hall.module.css';
import { NovelHallController } from './novel_hall_controller';

const shelves = [
  { value: NovelShelf.all, label: '小说大厅' },
  { value: NovelShelf.paid, label: '付费小说' },
  { value: NovelShelf.free, label: '免费小说' },
];

/**
 * With an id of 1 or more the entry opens as a thread, and the loaded thread goes along; otherwise
 * the hash has to identify it on the detail route.
 */
const open = ({ thread }: NovelListEntry): void => {
  const { id, hash } = thread;
  if (id >= 1) void navigator.push('/thread', { post_id: id, thread });
  else void navigator.push('/novel/detail', { hash });
};

/**
 * Stands outside the components, so the list is given the same function on each render. An entry
 * without a novel still takes a row, drawn as a plain thread.
 */
const drawEntry = (entry: NovelListEntry, index: number) => (
  <WithAd index={index} seed={0}>
    {entry.novel ? <NovelCard novel={entry.novel} onPress={() => open(entry)} /> : <ThreadItem thread={entry.thread} />}
  </WithAd>
);

/** The hall as a tab of the community. */
export function NovelHall({ board }: { board: number }) {
  const controller = useOwned(() => new NovelHallController(board));
  return <Novels controller={controller} header={<NovelShelves controller={controller} />} />;
}

/** Chooses what the hall shows. */
export const NovelShelves = ({ controller }: { controller: NovelHallController }) => {
  const shelf = useStore(controller, (state) => state.shelf);
  return <PillTabs choices={shelves} chosen={shelf} onChoose={controller.switchShelf} />;
};

interface NovelsProps {
  controller: NovelHallController;
  /** Scrolls with the chapters. */
  header?: ReactNode;
}

/** The chapters of the chosen shelf. */
export function Novels({ controller, header }: NovelsProps) {
  // Decides what an empty list says and offers: without a keyword a refresh, with one a way to
  // clear the search, which leads back to the unfiltered shelf.
  const keyword = useStore(controller, (state) => state.keyword);
  return (
    <PagedListView
      list={controller.entries}
      row={drawEntry}
      estimate={176}
      className={listStyles.list}
      rowsClassName={listStyles.rows}
      header={header}
      summary={<Brief controller={controller} />}
      summarySoon={
        <Soon>
          <Card className={styles.brief}>
            <p>
              <b>0</b>章
            </p>
          </Card>
        </Soon>
      }
      emptyText={keyword === '' ? '暂无小说内容' : '没有找到相关小说'}
      emptyAction={
        keyword === ''
          ? { text: '刷新看看', run: () => void controller.entries.refresh() }
          : { text: '清空搜索', run: () => controller.search('') }
      }
    />
  );
}

/** How many chapters there are, as far as they are loaded. */
function Brief({ controller }: { controller: NovelHallController }) {
  // Subscribes to the entries, not to the controller, so the figures grow as pages arrive. Until
  // the list has ended, 已加载 marks them as counts of the loaded part.
  const { items, ended } = useStore(controller.entries);
  // Avoids a card of zeros above the text for an empty list.
  if (items.length === 0) return null;
  const novels = items.flatMap(({ novel }) => novel ?? []);
  const paid = novels.filter(({ isPaid }) => isPaid).length;
  // The first figure counts the entries, the other two just those with a novel. Of 10 entries, 8
  // with a novel and 3 of these paid, the card reads 10, 3 and 5, so the last two need not add up
  // to the first.
  const figures = [
    ['小说大厅', items.length],
    ['付费热读', paid],
    ['免费连载', novels.length - paid],
  ] as const;
  return (
    <Card className={styles.brief}>
      {figures.map(([label, count]) => (
        <p key={label}>
          <b>{count}</b>
          {label}
        </p>
      ))}
      <div>
        <span>论坛流</span>
        {!ended && '（已加载）'}
      </div>
    </Card>
  );
}
