/*
 * Lists the transfers between the wallet and the games, with a card of totals above them. Pages
 * come by cursor from the income orders, narrowed to the values of `GameTransfer`. The card and
 * the rows both take the direction from the sign of `money`, so they must keep sharing one test.
 */
import { ArrowDown, ArrowLeftRight, ArrowUp } from 'lucide-react';
import { useState } from 'react';
import { IncomeAPI } from '@/core/services/api/api_income';
import { GameTransfer, IncomeOrder } from '@/domain/models/order';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { StateChip } from '@/kit/widgets/marks';
import { TotalsCard } from '@/shared/cards/ground_card';
import { yuan } from '@/shared/money/money';
import { MoneyHistory, MoneyRow, TimeNote } from '@/shared/money/money_history';

/** Seen from the wallet. */
const isIn = ({ money }: IncomeOrder) => money > 0;

/**
 * Whatever is not incoming counts as outgoing, zero included, so the two counts add up to the
 * length: 500, -200 and 0 give 1 in and 2 out.
 */
function totals(transfers: readonly IncomeOrder[], loaded: string) {
  const incoming = transfers.filter(isIn).length;
  return (
    <TotalsCard
      ground="--money-transfers"
      icon={ArrowLeftRight}
      label={`转换记录${loaded}`}
      value={`共 ${transfers.length} 条记录`}
      totals={[
        { icon: ArrowDown, label: '转入次数', value: incoming },
        { icon: ArrowUp, label: '转出次数', value: transfers.length - incoming },
      ]}
    />
  );
}

function row(transfer: IncomeOrder) {
  // `as const` keeps each tuple's place and literal type, which the chip's `look` relies on.
  const [icon, hue, look, word] = isIn(transfer)
    ? ([ArrowDown, '--good', 'good', '转入'] as const)
    : ([ArrowUp, '--wait', 'wait', '转出'] as const);
  const side = (
    <>
      <b>
        {isIn(transfer) && '+'}¥{yuan(transfer.money)}
      </b>
      <StateChip look={look}>{word}</StateChip>
    </>
  );
  return (
    <MoneyRow icon={icon} hue={hue} title={transfer.description} note={<TimeNote time={transfer.time} />} side={side} />
  );
}

/** What moved between the wallet and the games. */
export function ConvertOrderPage() {
  // Made in the initializer, so a new render keeps the list and the pages it has loaded.
  const [list] = useState(
    () =>
      new PagedList<IncomeOrder>({
        load: async (cursor = 0) =>
          answerPage(
            await IncomeAPI.getIncomeOrderList(cursor, Object.values(GameTransfer)),
            'income_order_list',
            IncomeOrder.fromJson,
            '明细加载失败',
          ),
        key: ({ id }) => id,
        shows: ['money'],
      }),
  );
  return (
    <MoneyHistory
      title="转换记录"
      list={list}
      totals={totals}
      row={row}
      estimate={66}
      empty={{ title: '暂无转换记录', text: '您还没有进行过游戏转换' }}
    />
  );
}
