/*
 * Puts a search field over either the suggestions or the results, depending on whether anything
 * was searched. The page creates one SearchIndexController and hands it to everything below;
 * typing changes only the text in its state, and submitting starts the search. In the results, the
 * tab bar and the panels share the controller's position, and the panel for sorting lies over
 * them. A choice there takes effect only when it is confirmed.
 */
import { SlidersHorizontal } from 'lucide-react';
import { useRef } from 'react';
import type { RouteProps } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { SearchHeader } from '@/kit/forms/search_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { SearchHome } from './search_home';
import { type ResultTab, SearchIndexController, sorts } from './search_index_controller';
import styles from './search_index_page.module.css';
import { SearchResultPage } from './search_results';

const labelOf = ({ label }: ResultTab) => label;

/** Searches the long and the short videos. */
export function SearchIndexPage({ args }: RouteProps<'/search'>) {
  // The route may come without arguments, which means an empty keyword and a field that takes the
  // focus.
  const { keyword, autoFocus = true } = args ?? {};
  // With an empty keyword the page begins with the suggestions; with any other it begins with
  // results, and the field is then not focused whatever autoFocus says.
  const search = usePageController(() => new SearchIndexController(keyword ?? ''));
  const { text, isSearched } = useStore(search, ({ text, isSearched }) => ({ text, isSearched }));
  const field = useRef<HTMLInputElement>(null);

  return (
    <main className={styles.page} data-testid="search_page">
      <SearchHeader
        ref={field}
        value={text}
        placeholder="请输入关键词"
        autoFocus={autoFocus !== false && !isSearched}
        onFocus={() => search.set({ isSorting: false })}
        onChange={(next) => search.set({ text: next })}
        onSubmit={() => {
          // Gives up the focus before searching. This also happens when the text is empty, in
          // which case submit does nothing further.
          field.current?.blur();
          search.submit();
        }}
      />
      {isSearched ? <Results search={search} /> : <SearchHome search={search} />}
    </main>
  );
}

/**
 * Only mounted after the first search. The sort button opens and closes the panel through
 * toggleSorting, which also sets its highlight to the order of the tab in front.
 */
function Results({ search }: { search: SearchIndexController }) {
  const isSorting = useStore(search, (state) => state.isSorting);
  return (
    <>
      <div className={styles.kinds}>
        <TabBar at={search.at} tabs={search.tabs} />
        <button
          type="button"
          aria-expanded={isSorting}
          className={`${styles.sort} ${isSorting ? styles.open : ''}`}
          onClick={() => search.toggleSorting()}
        >
          <Icon of={SlidersHorizontal} size={16} />
          筛选
        </button>
      </div>
      <div className={styles.below}>
        <TabPanels
          at={search.at}
          items={search.tabs}
          keyOf={labelOf}
          panel={({ found }) => <SearchResultPage found={found} />}
        />
        <SortPanel search={search} isOpen={isSorting} />
      </div>
    </>
  );
}

/** Hangs from the tabs; the results stay in sight under it. */
function SortPanel({ search, isOpen }: { search: SearchIndexController; isOpen: boolean }) {
  const picked = useStore(search, (state) => state.picked);
  // Leaves picked as it is and touches no results. A choice that was not confirmed is forgotten
  // when toggleSorting opens the panel again.
  const close = () => search.set({ isSorting: false });
  // The panel stays mounted when closed, and inert then keeps focus and presses away from it. The
  // dimmed area behind it is a button for the pointer only, hidden from the keyboard and from
  // screen readers, which have 取消 for the same purpose.
  return (
    <div className={`${styles.over} ${isOpen ? styles.open : ''}`} inert={!isOpen}>
      <button type="button" tabIndex={-1} aria-hidden className={styles.dim} onClick={close} />
      <section className={styles.panel} aria-label="结果排序">
        <h2>结果排序</h2>
        <div className={styles.ways}>
          {sorts.map(({ value, label }) => (
            <button
              key={value}
              type="button"
              aria-pressed={value === picked}
              onClick={() => search.set({ picked: value })}
            >
              {label}
            </button>
          ))}
        </div>
        <div className={styles.ends}>
          <Button look="plain" onClick={close}>
            取消
          </Button>
          <Button onClick={() => search.applySort()}>确定</Button>
        </div>
      </section>
    </div>
  );
}
