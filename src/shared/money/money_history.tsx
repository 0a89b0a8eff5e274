import { Clock, Copy, type LucideIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import type { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Soon } from '@/kit/widgets/skeleton';
import { EmptyView } from '@/kit/widgets/status_view';
import styles from './money_history.module.css';

type Way = { text: string; run: () => void };

interface MoneyHistoryProps<T> {
  title: string;
  list: PagedList<T>;
  /** Over the rows: what they come to. `loaded` belongs behind every total, and is empty once all rows are there. */
  totals: (rows: readonly T[], loaded: string) => ReactNode;
  row: (row: T) => ReactNode;
  empty: { title: string; text: string; action?: Way; other?: Way };
  onPull?: () => void;
  /** The usual height of a row, in design units. */
  estimate?: number;
}

/** A page that lists what happened to the person's money, with its totals. */
export const MoneyHistory = <T,>({ title, ...list }: MoneyHistoryProps<T> & { title: string }) => (
  <Scaffold title={title} account scrolls={false}>
    <MoneyRows {...list} />
  </Scaffold>
);

/** The same without a page around it, for a tab. */
export function MoneyRows<T>({
  list,
  totals,
  row,
  empty,
  onPull,
  estimate = 102,
}: Omit<MoneyHistoryProps<T>, 'title'>) {
  const { items, ended } = useStore(list);
  return (
    <PagedListView
      list={list}
      row={row}
      renewsAtOnce
      estimate={estimate}
      onPull={onPull}
      rowsClassName={styles.rows}
      summarySoon={<Soon className={styles.totals}>{totals([], '')}</Soon>}
      summary={items.length > 0 && <div className={styles.totals}>{totals(items, ended ? '' : '（已加载）')}</div>}
      empty={<EmptyView text={empty.title} note={empty.text} action={empty.action} other={empty.other} />}
    />
  );
}

/** Between totals and rows: what follows, and how much of it is there. */
export const RowsTitle = ({ title, count }: { title: string; count: string }) => (
  <div className={styles.title}>
    <Heading>{title}</Heading>
    <span>{count}</span>
  </div>
);

interface MoneyRowProps {
  icon: LucideIcon;
  /** Of the icon; a colour of the theme, such as `--good`. */
  hue: `--${string}`;
  title: string;
  note: ReactNode;
  /** At the right end: the sum, how it stands. */
  side: ReactNode;
  /** Under the first line. */
  children?: ReactNode;
}

/** One entry: what it was, and how much. */
export const MoneyRow = ({ icon, hue, title, note, side, children }: MoneyRowProps) => (
  <Card className={styles.row} style={{ '--hue': `var(${hue})` } as CSSProperties}>
    <div className={styles.first}>
      <IconBox of={icon} hue={`var(${hue})`} />
      <div className={styles.what}>
        <h2>{title}</h2>
        <p>{note}</p>
      </div>
      <div className={styles.side}>{side}</div>
    </div>
    {children}
  </Card>
);

export const TimeNote = ({ time }: { time: number }) => (
  <span className={styles.time}>
    <Icon of={Clock} size={13} />
    {FormatUtils.formatDate(time)}
  </span>
);

/** An order's number, copied by a tap on it, or anywhere on the card of its row. */
export const OrderNumber = ({ number, wholeCard }: { number: string; wholeCard?: boolean }) => (
  <button
    type="button"
    className={`${styles.number} ${wholeCard ? styles.whole : ''}`}
    onClick={async () => {
      if (await copyPlainText(number)) ToastService.success('订单号已复制');
      else ToastService.error('复制失败，请手动记下订单号');
    }}
  >
    <span>订单号: {number}</span>
    <Icon of={Copy} size={13} />
    复制
  </button>
);

/** Why something was refused. */
export const Reason = ({ icon, children }: { icon: LucideIcon; children: ReactNode }) => (
  <p className={styles.reason}>
    <Icon of={icon} size={14} />
    {children}
  </p>
);
