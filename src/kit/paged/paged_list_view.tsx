import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useLookAgain } from '@/core/router/use_renewal';
import type { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { ToastService } from '../toast/toast_service';
import { Arrival } from '../widgets/arrival';
import { EmptyView, ErrorView } from '../widgets/status_view';
import { useTakingPlace } from './in_place';
import { type FooterState, moreText } from './kx_refresh_footer';
import type { PagedList, PagedState } from './paged_list';
import { RefreshList, type RefreshListProps } from './refresh_list';
import { Rows } from './rows';
import { RowsOnTheWay } from './rows_on_the_way';
import { useRowsOfViewer } from './use_rows_of_viewer';
import { useSamePlace } from './use_same_place';

type Action = { text: string; run: () => void };
/** Whatever its cursor is. */
type AnyPagedList<T> = Store<PagedState<T>> &
  Pick<PagedList<T>, 'enter' | 'refresh' | 'refreshes' | 'restarts' | 'loadMore' | 'lookAgain' | 'keyOf'>;

interface PagedListViewProps<T, Row> extends Omit<RefreshListProps, 'onRefresh' | 'onMore' | 'footer' | 'children'> {
  list: AnyPagedList<T>;
  /** Draws one row. Keep the function the same between two drawings, or every row is drawn again. */
  row: (row: Row, index: number) => ReactNode;
  /** False for a list that starts over in another way. */
  pulls?: boolean;
  /** Also renews rows that somebody is looking at, as soon as they have changed: for those that are only read. */
  renewsAtOnce?: boolean;
  /** The person pulled the list, tapped its tab again or tries again after a failure; it refreshes right after. */
  onPull?: () => void;
  /** Puts other rows between those of the list, such as advertisements. */
  arrange?: (items: readonly T[]) => readonly Row[];
  /** Needed with `arrange`. */
  keyOf?: (row: Row) => string | number;
  /** Rows beside each other; two for video cards. */
  columns?: number;
  /** For other gaps and margins than the usual ones. */
  rowsClassName?: string;
  /** The height of a row that was not drawn yet, in design units. */
  estimate?: number;
  /** Scrolls with the rows, above them. */
  header?: ReactNode;
  /** The same, but comes with the rows. */
  summary?: ReactNode;
  summarySoon?: ReactNode;
  /** Stands for each of the first rows until they are there, in its place and size; a card unless given. */
  rowSoon?: ReactNode;
  /** The same for all of them, where they are not alike. */
  loading?: ReactNode;
  empty?: ReactNode;
  emptyText?: string;
  emptyAction?: Action;
  /** What may help where nothing could be loaded. */
  failureNote?: string;
  /** Before the reason of a failure. */
  failurePrefix?: string;
  /** The same while the former rows stand. */
  refreshFailurePrefix?: string;
}

/** A paged list with everything around it: loading, empty and failed, refreshing and loading more. */
export function PagedListView<T, Row = T>({
  list,
  row,
  pulls = true,
  renewsAtOnce,
  onPull,
  arrange,
  keyOf,
  columns = 1,
  rowsClassName = '',
  estimate = 200,
  header,
  summary,
  summarySoon,
  rowSoon,
  loading = <RowsOnTheWay columns={columns} estimate={estimate} className={rowsClassName} row={rowSoon} />,
  empty,
  emptyText = '暂无内容',
  emptyAction = { text: '刷新', run: () => void list.refresh() },
  failureNote,
  failurePrefix = '',
  refreshFailurePrefix = failurePrefix,
  ...rest
}: PagedListViewProps<T, Row>) {
  const state = useStore(list);
  const { items, failure } = state;
  const rows = (arrange ? arrange(items) : items) as readonly Row[];
  const isEmpty = items.length === 0;
  const place = useRef<HTMLDivElement>(null);
  useRowsOfViewer(list);
  useSamePlace(list, place);
  useLookAgain(list.lookAgain, renewsAtOnce);

  useLayoutEffect(() => list.enter(), [list]);
  // Also after a failure: what was in the way may have gone, and the page around it has come back.
  useLayoutEffect(() => {
    const { items, loading, ended, rests } = list.state;
    if (items.length === 0 && loading === 'none' && !ended && !rests) void list.refresh();
  }, [list]);

  const refresh = async () => {
    onPull?.();
    const hadRows = list.state.items.length > 0;
    if (!(await list.refresh()) && hadRows && list.state.failure)
      ToastService.error(refreshFailurePrefix + list.state.failure);
  };

  const isComing = isEmpty && failure === undefined && !state.ended && !state.rests;
  const isUnseen = useTakingPlace(!isComing);
  const view = () => {
    if (!isEmpty) return null;
    if (failure !== undefined)
      return <ErrorView text={failurePrefix + failure} note={failureNote} retry={() => void refresh()} />;
    if (state.rests)
      return <EmptyView text="前面几页没有符合的内容" action={{ text: moreText, run: () => void list.loadMore() }} />;
    return empty ?? <EmptyView text={emptyText} action={emptyAction} />;
  };

  return (
    <RefreshList
      {...rest}
      onRefresh={pulls ? refresh : undefined}
      onMore={() => void list.loadMore()}
      footer={isEmpty ? undefined : footerOf(state)}
    >
      {header}
      <Arrival
        isComing={isComing}
        soon={
          <>
            {summarySoon}
            {loading}
          </>
        }
        fills={isEmpty}
        isUnseen={isUnseen}
      >
        {() => (
          <>
            {summary}
            {view()}
            {!isEmpty && (
              <Rows
                place={place}
                rows={rows}
                keyOf={keyOf ?? (list.keyOf as unknown as (row: Row) => string | number)}
                draw={row}
                columns={columns}
                estimate={estimate}
                className={rowsClassName}
                isWhole={isUnseen}
              />
            )}
          </>
        )}
      </Arrival>
    </RefreshList>
  );
}

export function footerOf({ loading, failure, ended, rests }: PagedState<unknown>): FooterState {
  // Idle again afterwards, so that the end is looked at anew.
  if (loading === 'more' || (loading === 'refresh' && !ended)) return 'loading';
  // A refresh that failed leaves the end where it was.
  if (ended) return 'ended';
  if (failure !== undefined) return 'failed';
  return rests ? 'resting' : 'idle';
}
