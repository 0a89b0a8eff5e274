/*
 * Shows one of three ranking boards at a time, with tabs to change between them. The position of
 * the tabs gives an index, which picks both the board, with its label, figure and icon, and the
 * paged list made for it, so boards, tabs and lists must keep the same order. The lists are made
 * once, when the page mounts, and stay through a change of tab. Each entry becomes a card that
 * leads to the player or to the page of a tag.
 */
import { Flame, type LucideIcon, Star, Timer, TrendingUp } from 'lucide-react';
import { useCallback, useState } from 'react';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { useValue } from '@/core/state/use_store';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaRankEntry } from '@/domain/models/ai_drama/rank';
import { looseObject } from '@/domain/parse';
import { InPlace } from '@/kit/paged/in_place';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Icon } from '@/kit/widgets/icon';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { AiDramaPagedView } from '@/shared/dramas/ai_drama_paged_view';
import { dramaPages } from '@/shared/dramas/drama_pages';
import { DramaRowCard } from '@/shared/dramas/drama_row_card';
import { DramaRowSoon } from '@/shared/dramas/drama_skeleton';
import { ContourPage } from '../widgets/contours';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';
import styles from './ai_drama_rank_page.module.css';

interface AiDramaRankKind {
  /** As the service names it. */
  key: string;
  label: string;
  /** What its figure counts. */
  figure: string;
  icon: LucideIcon;
}

const boards: readonly AiDramaRankKind[] = [
  { key: 'hot', label: '热播榜', figure: '播放量', icon: Flame },
  { key: 'recommend', label: '推荐榜', figure: '互动热度', icon: Star },
  { key: 'rising', label: '飙升榜', figure: '近3天播放', icon: TrendingUp },
];
/**
 * The key also names the tab for tests: 'hot' gives rank_tab_hot.
 */
const tabs = boards.map(({ key, label }) => ({ label, testId: `rank_tab_${key}` }));
/**
 * Cuts the lists and fills in the title, so that "TOP20" and the number of rows cannot drift
 * apart.
 */
const length = 20;

/** The best of a board, all of them on one page. */
const listOf = ({ key }: AiDramaRankKind) =>
  dramaPages({
    // The board is asked for as a whole, without a page number, and has_more is always false, so
    // the list ends after this one page.
    async fetchPage() {
      const answer = await AiDramaApiRepository.getRank(key);
      const { list } = looseObject(answer.data);
      // The other fields of the answer pass through as they came, and only data is made anew. A
      // list that is no array counts as empty, and of 25 entries the first 20 stay.
      return { ...answer, data: { list: Array.isArray(list) ? list.slice(0, length) : [], has_more: false } };
    },
    parseItem: AiDramaRankEntry.tryParse,
    // Entries are told apart by their drama, since a rank can be 0 and would then not tell two of
    // them apart.
    keyOf: ({ drama }) => drama.id,
  });

/** Three boards of twenty dramas each. */
export function AiDramaRankPage() {
  const [at] = useState(() => new TabPosition());
  // The function given to useState runs on the first render only, so the three lists keep their
  // identity, and with it what they hold, while the page is open.
  const [lists] = useState(() => boards.map(listOf));
  const chosen = useValue(at.index);
  const board = boards[chosen]!;
  // An entry with rank 0 takes its place in the list instead; places count from 0, so the first
  // row shows 1. The callback changes with the board, because the cards show its figure and icon.
  const card = useCallback(
    (entry: AiDramaRankEntry, place: number) => (
      <AiDramaRankCard entry={entry} rank={entry.rank || place + 1} board={board} />
    ),
    [board],
  );
  const note = (
    <span className={styles.note}>
      <Icon of={Timer} size={14} />
      每5分钟更新
    </span>
  );
  const header = (
    <>
      <h2 className={styles.title}>
        {board.label} · <b>TOP{length}</b>
      </h2>
      <div className={styles.boards}>
        <TabBar at={at} tabs={tabs} look="segments" />
      </div>
    </>
  );
  return (
    <ContourPage lines="rank">
      <AiDramaSecondaryScaffold title="排行榜" actions={note} header={header}>
        <InPlace of={board.key}>
          <AiDramaPagedView
            list={lists[chosen]!}
            row={card}
            estimate={124}
            emptyText="暂无榜单数据"
            rowSoon={<DramaRowSoon />}
          />
        </InPlace>
      </AiDramaSecondaryScaffold>
    </ContourPage>
  );
}

interface AiDramaRankCardProps {
  entry: AiDramaRankEntry;
  rank: number;
  board: AiDramaRankKind;
}

/**
 * Ranks 1 to 3 carry their number in data-medal for the style sheet. From 4 on the value is
 * undefined, and React leaves the attribute out.
 */
const AiDramaRankCard = ({ entry, rank, board }: AiDramaRankCardProps) => (
  <DramaRowCard
    drama={entry.drama}
    leading={
      <span role="img" aria-label={`第${rank}名`} className={styles.rank} data-medal={rank <= 3 ? rank : undefined}>
        {rank}
      </span>
    }
    foot={
      <>
        <span>{AiDrama.episodeCountLabel(entry.drama)}</span>
        <span className={styles.figure}>
          <i>{board.figure}</i>
          <Icon of={board.icon} size={14} />
          <b>{AiDramaRankEntry.metricText(entry)}</b>
        </span>
      </>
    }
    onTag={(tag) => void AiDramaNav.toTagOf(entry.drama, tag)}
    onPress={() => void AiDramaNav.toPlayer(entry.drama)}
  />
);
