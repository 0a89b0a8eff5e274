import { type CSSProperties, memo, type ReactNode, useEffect, useRef, useState } from 'react';
import type { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { ToastService } from '../toast/toast_service';
import { EmptyView, ErrorView, LoadingView } from '../widgets/status_view';
import type { FooterState } from './kx_refresh_footer';
import type { PagedList, PagedState } from './paged_list';
import { RefreshList, type RefreshListProps } from './refresh_list';
import styles from './refresh_list.module.css';

type Action = { text: string; run: () => void };
/** Whatever its cursor is. */
type AnyPagedList<T> = Store<PagedState<T>> & Pick<PagedList<T>, 'refresh' | 'loadMore' | 'refreshes' | 'keyOf'>;

interface PagedListViewProps<T, Row> extends Omit<RefreshListProps, 'onRefresh' | 'onMore' | 'footer' | 'children'> {
  list: AnyPagedList<T>;
  /** Draws one row. Keep the function the same between two drawings, or every row is drawn again. */
  row: (row: Row, index: number) => ReactNode;
  /** The person pulled the list or tapped its tab again; it refreshes right after. */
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
  /** Stands in the place of the first rows until they are there. */
  loading?: ReactNode;
  empty?: ReactNode;
  emptyText?: string;
  emptyAction?: Action;
  /** Before the reason of a failure. */
  failurePrefix?: string;
}

/** A paged list with everything around it: loading, empty and failed, refreshing and loading more. */
export function PagedListView<T, Row = T>({
  list,
  row,
  onPull,
  arrange,
  keyOf,
  columns = 1,
  rowsClassName = '',
  estimate = 200,
  header,
  loading = <LoadingView />,
  empty,
  emptyText = '暂无内容',
  emptyAction,
  failurePrefix = '',
  ...rest
}: PagedListViewProps<T, Row>) {
  const state = useStore(list);
  const { items, failure } = state;
  const rows = (arrange ? arrange(items) : items) as readonly Row[];
  const built = useBuiltRows(rows.length);
  const isEmpty = items.length === 0;

  useEffect(() => {
    const { items, loading, failure, ended } = list.state;
    if (items.length === 0 && loading === 'none' && failure === undefined && !ended) void list.refresh();
  }, [list]);

  const refresh = async () => {
    onPull?.();
    const hadRows = list.state.items.length > 0;
    if (!(await list.refresh()) && hadRows && list.state.failure)
      ToastService.error(failurePrefix + list.state.failure);
  };

  const view = () => {
    if (!isEmpty) return null;
    if (failure !== undefined) return <ErrorView text={failurePrefix + failure} retry={() => void list.refresh()} />;
    if (!state.ended) return loading;
    return empty ?? <EmptyView text={emptyText} action={emptyAction} />;
  };

  return (
    <RefreshList
      {...rest}
      onRefresh={refresh}
      onMore={() => void list.loadMore()}
      footer={isEmpty || built < rows.length ? undefined : footerOf(state)}
    >
      {header}
      {view()}
      {!isEmpty && (
        <Rows className={rowsClassName} columns={columns} estimate={estimate} first={list.refreshes}>
          {rows.slice(0, built).map((one, index) => (
            <RowView
              key={keyOf ? keyOf(one) : list.keyOf(one as unknown as T)}
              row={one}
              index={index}
              draw={row as (row: unknown, index: number) => ReactNode}
            />
          ))}
        </Rows>
      )}
    </RefreshList>
  );
}

function footerOf({ loading, failure, ended }: PagedState<unknown>): FooterState {
  if (loading === 'more') return 'loading';
  if (failure !== undefined) return 'failed';
  return ended ? 'ended' : 'idle';
}

const RowView = memo(
  ({ row, index, draw }: { row: unknown; index: number; draw: (row: unknown, index: number) => ReactNode }) => (
    <div className={styles.row}>{draw(row, index)}</div>
  ),
);

interface RowsProps {
  className: string;
  columns: number;
  estimate: number;
  /** Changes with every start-over. */
  first: number;
  children: ReactNode;
}

/** Rows that replace others fade in. */
function Rows({ className, columns, estimate, first, children }: RowsProps) {
  const place = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it plays again for each start-over.
  useEffect(() => {
    place.current?.animate([{ opacity: 0 }, { opacity: 1 }], { duration: 200, easing: 'ease-out' });
  }, [first]);
  return (
    <div
      ref={place}
      className={`${styles.rows} ${className}`}
      style={{ '--estimate': estimate, '--columns': columns } as CSSProperties}
    >
      {children}
    </div>
  );
}

const rowsAtOnce = 8;
const rowsPerFrame = 4;

/** How many rows to draw: many rows come over several frames, so that none of them takes long. */
function useBuiltRows(total: number): number {
  const [built, setBuilt] = useState(rowsAtOnce);
  useEffect(() => {
    if (built >= total) return;
    const frame = requestAnimationFrame(() => setBuilt(built + rowsPerFrame));
    return () => cancelAnimationFrame(frame);
  }, [built, total]);
  return Math.min(built, total);
}
