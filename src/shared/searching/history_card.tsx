/*
 * Draws the stored search words as buttons: pressing a word hands it to `onPick`, pressing its
 * cross removes it from the shared `searchHistory`. The card keeps no list of its own and draws
 * again when that store notifies. Its one piece of state is whether the list has been unfolded,
 * which also helps decide if the heading offers unfolding or clearing.
 */
import { ChevronDown, History, Trash2, X } from 'lucide-react';
import { useState, useSyncExternalStore } from 'react';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { Icon } from '@/kit/widgets/icon';
import { SearchCard, searchCardAction, searchWord, searchWords } from './search_card';
import styles from './search_card.module.css';
import { searchHistory } from './search_history';

/** So many until the person wants to see all. */
const few = 5;

interface HistoryCardProps {
  title?: string;
  /** Says how many words there are, also while only some are shown. */
  counts?: boolean;
  onPick: (keyword: string) => void;
}

/** The words searched before; nothing when there are none. */
export function HistoryCard({ title = '搜索历史', counts, onPick }: HistoryCardProps) {
  const all = useSyncExternalStore(searchHistory.subscribe, () => searchHistory.all);
  // Nothing here sets it back to false, so an unfolded card stays so while mounted, even after its
  // list was emptied and filled again.
  const [isExpanded, setExpanded] = useState(false);
  if (all.length === 0) return null;

  // With 5 words all are drawn and clearing is offered at once; with 6 the first 5 are drawn and
  // the heading offers to unfold, so clearing is offered only when the whole list is drawn.
  const isWhole = isExpanded || all.length <= few;
  const clear = () =>
    void KxDialog.showCustomDialog(() => void searchHistory.clear(), { text: '是否清空全部搜索记录？' });
  const action = isWhole ? (
    <button type="button" className={searchCardAction} onClick={clear}>
      清空
      <Icon of={Trash2} size={14} />
    </button>
  ) : (
    <button type="button" className={searchCardAction} onClick={() => setExpanded(true)}>
      展开
      <Icon of={ChevronDown} size={14} />
    </button>
  );
  return (
    <SearchCard title={title} count={counts ? all.length : undefined} action={action}>
      <ul className={searchWords}>
        {(isWhole ? all : all.slice(0, few)).map(({ keyword }) => (
          <li key={keyword}>
            <button type="button" className={searchWord} onClick={() => onPick(keyword)}>
              <Icon of={History} size={14} />
              <span>{keyword}</span>
            </button>
            <button
              type="button"
              aria-label={`删除“${keyword}”`}
              className={styles.remove}
              onClick={() => void searchHistory.remove(keyword)}
            >
              <Icon of={X} size={12} />
            </button>
          </li>
        ))}
      </ul>
    </SearchCard>
  );
}
