import type { ComponentProps, ReactNode } from 'react';
import { notEnabledText } from '@/core/services/api/api_ai_drama';
import { useStore } from '@/core/state/use_store';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { RowsOnTheWay } from '@/kit/paged/rows_on_the_way';
import { EmptyView } from '@/kit/widgets/status_view';
import styles from './ai_drama_paged_view.module.css';
import { DramaCard } from './drama_card';
import { DramaCardSoon } from './drama_skeleton';

type AiDramaPagedViewProps<T> = Omit<
  ComponentProps<typeof PagedListView<T>>,
  'arrange' | 'keyOf' | 'failurePrefix' | 'refreshFailurePrefix'
>;

/** Every paged list of the AI dramas: rows of one, or cards in pairs. */
export function AiDramaPagedView<T>({ list, rowsClassName = '', ...rest }: AiDramaPagedViewProps<T>): ReactNode {
  const isClosed = useStore(list, ({ failure }) => failure === notEnabledText);
  if (isClosed) return <EmptyView text={notEnabledText} />;
  return (
    <PagedListView
      {...rest}
      list={list}
      rowsClassName={`${styles.rows} ${rowsClassName}`}
      failurePrefix="加载失败："
      refreshFailurePrefix="刷新失败："
      footerOptions={{ noMoreText: '没有更多了', ...rest.footerOptions }}
    />
  );
}

const card = (drama: AiDrama) => <DramaCard drama={drama} />;

/** The height of a card of dramas that was not drawn yet. */
const cardHeight = 331;

/** What stands for dramas as cards before it is known which ones to ask for. */
export const DramaGridSoon = () => (
  <RowsOnTheWay columns={2} estimate={cardHeight} className={styles.rows!} row={<DramaCardSoon />} />
);

/** Dramas as cards in pairs; a tap opens the player unless `row` says otherwise. */
export const DramaGrid = ({
  row = card,
  ...rest
}: Omit<AiDramaPagedViewProps<AiDrama>, 'row' | 'columns' | 'estimate'> & {
  row?: AiDramaPagedViewProps<AiDrama>['row'];
}) => <AiDramaPagedView rowSoon={<DramaCardSoon />} {...rest} row={row} columns={2} estimate={cardHeight} />;
