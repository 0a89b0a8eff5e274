/*
 * Lists the people an agent has referred, page by page, under a card of totals. `PagedList`
 * fetches and holds the rows, while `MoneyRows` draws them with the `totals` and `row` functions
 * given here. Both functions judge payment through `hasPaid`, so the counts and the badges agree.
 */
import { Crown, UserRound, UsersRound } from 'lucide-react';
import { useState } from 'react';
import { go } from '@/core/router/go';
import { IncomeAPI } from '@/core/services/api/api_income';
import { RecommendDetail } from '@/domain/models/agent';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { StateChip } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { TotalsCard } from '@/shared/cards/ground_card';
import { MoneyRows, RowsTitle, TimeNote } from '@/shared/money/money_history';
import styles from './agent_list_page.module.css';

/**
 * The time isn't compared with the clock: anything above 0 counts as paying, and 0 as an ordinary
 * user.
 */
const hasPaid = ({ vip_time }: RecommendDetail) => vip_time > 0;

/** The first character; a Latin one as a capital. */
const initialOf = (name: string) => [...name][0]?.toUpperCase() ?? '?';

/**
 * Counts the people handed in, not a total from the service. Ordinary users are the remainder: 10
 * people with 3 paying leave 7.
 */
function totals(people: readonly RecommendDetail[], loaded: string) {
  const paying = people.filter(hasPaid).length;
  return (
    <>
      <TotalsCard
        ground="--money-orders"
        icon={UsersRound}
        label={`推广总览${loaded}`}
        value={`共 ${people.length} 人`}
        totals={[
          { icon: Crown, label: '付费用户', value: paying },
          { icon: UserRound, label: '普通用户', value: people.length - paying },
        ]}
      />
      <RowsTitle title="推广列表" count={`共${people.length}人${loaded}`} />
    </>
  );
}

function row(person: RecommendDetail) {
  const isPaying = hasPaid(person);
  return (
    <Card className={styles.row}>
      <span className={`${styles.initial} ${isPaying ? styles.paying : ''}`}>{initialOf(person.username)}</span>
      <div>
        <h2>
          <span>{person.username}</span>
          {isPaying && <em>VIP</em>}
        </h2>
        <p>
          <TimeNote time={person.register_time} />
        </p>
      </div>
      <StateChip look={isPaying ? 'good' : 'off'}>{isPaying ? '付费用户' : '普通用户'}</StateChip>
    </Card>
  );
}

/** Whom the agent has brought in, the newest first. */
export function AgentListPage() {
  // The initialiser runs once, so the list keeps its rows and position across renders.
  const [list] = useState(
    () =>
      new PagedList<RecommendDetail>({
        // The first call has no cursor and starts at 0.
        load: async (cursor = 0) =>
          answerPage(await IncomeAPI.getDetails(cursor), 'list', RecommendDetail.fromJson, '明细加载失败'),
        // The id tells rows apart; names may repeat.
        key: ({ id }) => id,
      }),
  );
  return (
    <Scaffold account title="推广记录" scrolls={false}>
      <MoneyRows
        list={list}
        totals={totals}
        row={row}
        estimate={64}
        empty={{
          title: '暂无推广记录',
          text: '快去分享推广链接吧',
          action: { text: '立即推广', run: go('/my/publicity') },
        }}
      />
    </Scaffold>
  );
}
