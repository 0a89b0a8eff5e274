/*
 * Shows the community search: a field, the sort tabs, and below them either the history or the
 * results. The controller's isSearched decides which of the two is drawn. Submitting, picking from
 * the history and changing the sort all end in its search method, which fills the list that the
 * results are drawn from.
 */
import { useRef, useSyncExternalStore } from 'react';
import type { RouteProps } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { putsKeyboardAway } from '@/kit/forms/put_keyboard_away';
import { SearchHeader } from '@/kit/forms/search_bar';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { EmptyView } from '@/kit/widgets/status_view';
import { HistoryCard } from '@/shared/searching/history_card';
import { searchHistory } from '@/shared/searching/search_history';
import listStyles from '../thread_list/thread_list_page.module.css';
import { PillTabs } from '../widgets/pill_tabs';
import { CommunitySearchController } from './community_search_controller';
import styles from './community_search_page.module.css';
import { drawFound } from './found_card';

/**
 * The constant type keeps the values as literals, so that a chosen one fits the sort that
 * changeSort takes.
 */
const sorts = [
  { value: 'default', label: '综合' },
  { value: 'new', label: '最新' },
  { value: 'hot', label: '最热' },
] as const;

/** Searches posts and novels. */
export function CommunitySearchPage({ args }: RouteProps<'/community/search'>) {
  // A keyword from the route is searched in the constructor already, so the first drawing shows
  // results and does not ask for focus. One of blanks alone is trimmed to "" and opens the
  // history.
  const search = useOwned(() => new CommunitySearchController(args?.keyword?.trim() ?? ''));
  const { text, sort, isSearched } = useStore(search);
  const field = useRef<HTMLInputElement>(null);
  return (
    <main className={styles.page}>
      <SearchHeader
        ref={field}
        value={text}
        placeholder="搜索社区动态、作品或标签"
        autoFocus={!isSearched}
        onChange={search.type}
        onSubmit={() => {
          field.current?.blur();
          // Without an argument it takes the text from the state, which the field has kept up to
          // date.
          search.search();
        }}
      />
      <PillTabs choices={sorts} chosen={sort} onChoose={search.changeSort} />
      {isSearched ? <Found search={search} /> : <Home search={search} />}
    </main>
  );
}

function Home({ search }: { search: CommunitySearchController }) {
  // The snapshot is a boolean, which React can compare from one call to the next; an array built
  // anew at each call would never count as unchanged.
  const hasHistory = useSyncExternalStore(searchHistory.subscribe, () => searchHistory.all.length > 0);
  return (
    <div className={styles.home} {...putsKeyboardAway}>
      <HistoryCard counts title="历史搜索" onPick={search.search} />
      <EmptyView text="搜索社区内容" note={`${hasHistory ? '继续搜索' : '支持'}社区动态、作品和标签`} />
    </div>
  );
}

function Found({ search: { found } }: { search: CommunitySearchController }) {
  // The summary names the answered word, not the one asked for last, so the count stands beside
  // the word its rows were found for. With 20 rows and more to come it reads 20 with the note
  // "已加载"; once the list has ended the note goes.
  const { items, ended } = useStore(found);
  return (
    <PagedListView
      list={found}
      row={drawFound}
      estimate={144}
      className={listStyles.list}
      rowsClassName={listStyles.rows}
      summary={
        items.length > 0 && (
          <p className={styles.count}>
            <b>“{found.answered}”</b>
            找到 {items.length} 条{!ended && '（已加载）'}
          </p>
        )
      }
      summarySoon={
        <p className={styles.count}>
          <b>&nbsp;</b>
        </p>
      }
      failureNote="稍后再试或换个关键词"
      empty={<EmptyView text="没有找到相关内容" note="换个关键词或使用更短的词试试" />}
    />
  );
}
