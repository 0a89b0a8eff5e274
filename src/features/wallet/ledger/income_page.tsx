/*
 * Shows the wallet's ledger: totals and shortcuts on top, then one row for each entry, loaded page
 * by page. Whether an entry is income is asked of `isIncome`, in the totals as in the rows, so the
 * two agree. The icon is found separately, from the words of the description by way of `iconOf`,
 * and is turned into a drawing by the table here.
 */
import {
  ArrowLeftRight,
  Banknote,
  CircleArrowDown,
  CircleArrowUp,
  CirclePlay,
  CirclePlus,
  Crown,
  Gamepad2,
  Gift,
  HandCoins,
  type LucideIcon,
  Megaphone,
  ReceiptText,
} from 'lucide-react';
import { useState } from 'react';
import { go } from '@/core/router/go';
import { IncomeAPI } from '@/core/services/api/api_income';
import { IncomeOrder, isIncome } from '@/domain/models/order';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { Button } from '@/kit/widgets/button';
import { StateChip } from '@/kit/widgets/marks';
import { Scaffold } from '@/kit/widgets/scaffold';
import { TotalsCard } from '@/shared/cards/ground_card';
import { type Shortcut, ShortcutsCard } from '@/shared/cards/shortcuts_card';
import { yuan } from '@/shared/money/money';
import { MoneyRow, MoneyRows, RowsTitle, TimeNote } from '@/shared/money/money_history';
import styles from './income_page.module.css';
import { iconOf, type LedgerIcon, ledgerTotals } from './ledger';

/**
 * The `Record` type demands a drawing for each kind, so a kind added to `LedgerIcon` does not
 * compile until it has one here.
 */
const icons: Record<LedgerIcon, LucideIcon> = {
  topUp: CirclePlus,
  withdrawal: HandCoins,
  membership: Crown,
  video: CirclePlay,
  game: Gamepad2,
  transfer: ArrowLeftRight,
  promotion: Megaphone,
  reward: Gift,
  in: CircleArrowDown,
  out: CircleArrowUp,
};

const histories: readonly Shortcut[] = [
  { label: '订单明细', icon: ReceiptText, hue: 'var(--calm)', run: go('/my/transaction') },
  { label: '提现记录', icon: HandCoins, hue: 'var(--brand)', run: go('/my/cash_list') },
  { label: '转换记录', icon: ArrowLeftRight, hue: 'var(--play)', run: go('/my/convert_order') },
  { label: '充值', icon: Banknote, hue: 'var(--good)', run: go('/my/recharge') },
];

/**
 * The sums cover the entries passed in, and `loaded` is put after the labels they stand under.
 * Entries of 150 and 250 fen in and 100 out give ¥4.00 from 2 and ¥1.00 from 1.
 */
function header(entries: readonly IncomeOrder[], loaded: string) {
  const { income, expense } = ledgerTotals(entries);
  return (
    <>
      <TotalsCard
        ground="--money-income"
        icon={CircleArrowDown}
        label={`总收入${loaded}`}
        value={`¥${yuan(income.sum)}`}
        totals={[
          { icon: CircleArrowDown, label: '收入', value: `${income.count} 笔` },
          { icon: CircleArrowUp, label: '支出', value: `${expense.count} 笔` },
          { icon: Banknote, label: `总支出${loaded}`, value: `¥${yuan(expense.sum)}` },
        ]}
      />
      <ShortcutsCard shortcuts={histories} />
      <RowsTitle title="明细记录" count={`共${entries.length}条${loaded}`} />
    </>
  );
}

function row(entry: IncomeOrder) {
  // The sign is written from the entry's origin, not from the number: an expense is stored as a
  // positive sum too, so 100 fen spent reads -¥1.00.
  const isIn = isIncome(entry);
  const side = (
    <>
      <b>
        {isIn ? '+' : '-'}¥{yuan(entry.money)}
      </b>
      <StateChip look={isIn ? 'good' : 'bad'}>{isIn ? '收入' : '支出'}</StateChip>
    </>
  );
  // Icon and colour answer different questions: the icon tells what the entry was about, the
  // colour which way the money went. An entry about a game has the same icon in both directions.
  return (
    <MoneyRow
      icon={icons[iconOf(entry)]}
      hue={isIn ? '--good' : '--brand-text'}
      title={entry.description}
      note={<TimeNote time={entry.time} />}
      side={side}
    />
  );
}

/** Everything that came into the wallet and went out of it, the newest first. */
export function IncomePage() {
  // Created once in the initializer; built in the body, it would start again from an empty list at
  // each render.
  const [list] = useState(
    () =>
      new PagedList<IncomeOrder>({
        // The first page is asked for without a cursor, which then counts as 0.
        load: async (cursor = 0) =>
          answerPage(await IncomeAPI.getOrderList(cursor), 'income_order_list', IncomeOrder.fromJson, '明细加载失败'),
        key: ({ id }) => id,
        shows: ['money'],
      }),
  );
  return (
    <Scaffold
      account
      title="我的收益"
      scrolls={false}
      actions={
        <Button look="tint" size="small" className={styles.withdraw} onClick={go('/my/newcashpage')}>
          提现
        </Button>
      }
    >
      <MoneyRows
        list={list}
        totals={header}
        row={row}
        estimate={66}
        empty={{
          title: '暂无收益记录',
          text: '您还没有任何收益变动',
          other: { text: '去推广', run: go('/my/publicity') },
          action: { text: '去充值', run: go('/my/recharge') },
        }}
      />
    </Scaffold>
  );
}
