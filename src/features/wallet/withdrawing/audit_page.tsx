/*
 * Shows how much of the balance can be withdrawn and the audit records that hold back the rest.
 * One load fetches the records and refreshes the user, because the balances are read from the
 * shared user store and the records from the paged list. A failure takes the place of both cards
 * and offers a restart. Otherwise the balances show at once, and the records have a placeholder
 * until the first load is done. A button in the bar opens a dialog with explanations.
 */
import { CircleQuestionMark } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useLookAgain } from '@/core/router/use_renewal';
import { UserAPI } from '@/core/services/api/api_user';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { identityOf } from '@/domain/identity';
import { AuditRecord } from '@/domain/models/user';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { RefreshList } from '@/kit/paged/refresh_list';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Yuan } from '@/kit/widgets/own_icons';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Soon } from '@/kit/widgets/skeleton';
import { ErrorView } from '@/kit/widgets/status_view';
import { knownYuan, yuan } from '@/shared/money/money';
import { NoticeBox } from '@/shared/notices/notice_box';
import styles from './audit_page.module.css';

/**
 * Takes no cursor, unlike the loaders of longer lists: the request is the same whenever it is
 * called.
 */
const load = async () => {
  // Both requests run at the same time and both are waited for, so records and balances are
  // renewed together. If either promise rejects, the load rejects as well.
  const [answer] = await Promise.all([UserAPI.getAuditList(), UserSessionService.refreshUserInfo()]);
  return answerPage(answer, 'records', AuditRecord.fromJson, '加载失败');
};

/** Why part of the money can't be withdrawn yet. */
export function AuditPage() {
  // The first load is started along with the making of the list, before the first draw and not in
  // an effect after it. The initializer runs once for the mounted page, so later draws don't fetch
  // again.
  const [list] = useState(() => {
    const list = new PagedList<AuditRecord>({ load, key: ({ id }) => id, shows: ['money'] });
    void list.refresh();
    return list;
  });
  const { items, loading, failure } = useStore(list);
  useLookAgain(list.lookAgain, true);
  // No items alone isn't enough: an empty answer must show the line for no records, not the
  // placeholder. Only a first load that is still running counts as coming.
  const isComing = items.length === 0 && loading === 'first';
  return (
    <Scaffold
      title="稽核"
      account
      scrolls={false}
      actions={
        <IconButton label="稽核说明" onClick={showHelp}>
          <Icon of={CircleQuestionMark} />
        </IconButton>
      }
    >
      {failure !== undefined && <ErrorView text={failure} retry={() => void list.restart()} />}
      {failure === undefined && (
        <RefreshList onRefresh={() => list.refresh()}>
          <div className={styles.cards}>
            <Balances />
            {isComing ? (
              <Soon>
                <Records records={[]} />
              </Soon>
            ) : (
              <Records records={items} />
            )}
          </div>
        </RefreshList>
      )}
    </Scaffold>
  );
}

/**
 * Reads the store by itself, apart from the list, so the balances can change without a new page of
 * records. With no user all three amounts are undefined, which knownYuan is given in place of a
 * false zero.
 */
function Balances() {
  const user = useStore(BlocObj.user, (state) => state.user);
  const rows: [label: string, fen: number | undefined][] = [
    ['账户余额：', user?.balance],
    ['可提现额度：', user?.withdrawable_balance],
    ['不可提现额度：', user?.locked_balance],
  ];
  return (
    <Card className={styles.balances}>
      {rows.map(([label, fen]) => (
        <p key={label}>
          {label}
          <b>
            <Icon of={Yuan} />
            {knownYuan(fen)}
          </b>
        </p>
      ))}
    </Card>
  );
}

/**
 * Also drawn with an empty array inside the placeholder, so it has to work without records. The
 * line for no records spans 4 columns, as many as there are headings; a new column must change the
 * headings, the cells and this span.
 */
const Records = ({ records }: { records: readonly AuditRecord[] }) => (
  <Card className={styles.records}>
    <Heading>计算详情</Heading>
    <table>
      <thead>
        <tr>
          {['入款额度', '稽核额度', '已稽核', '状态'].map((name) => (
            <th key={name}>{name}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {records.map((record) => (
          <tr key={identityOf(record, record.id)}>
            <td>{yuan(record.income_amount)}</td>
            <td>{yuan(record.audit_amount)}</td>
            <td>{yuan(record.audited_amount)}</td>
            <td className={AuditRecord.isPending(record) ? styles.pending : styles.done}>
              {AuditRecord.isPending(record) ? '进行中' : '已完成'}
            </td>
          </tr>
        ))}
        {records.length === 0 && (
          <tr>
            <td colSpan={4} className={styles.none}>
              暂无稽核记录
            </td>
          </tr>
        )}
      </tbody>
    </table>
    <small>*每次入款后，有效消费金额达到稽核额度即完成稽核。</small>
  </Card>
);

/**
 * Pairs of question and answer; the question is the key in the dialog, so each must differ.
 */
const help = [
  ['1. 什么是稽核？', '稽核是指用户充值后，需要完成一定的消费金额才能将充值金额转为可提现余额。'],
  ['2. 如何完成稽核？', '在平台进行有效消费（如购买视频、打赏等），消费金额累计达到稽核额度后即完成稽核。'],
  ['3. 稽核完成后？', '稽核完成后，对应的入款金额会自动转入可提现余额，您即可申请提现。'],
] as const;

function showHelp(): void {
  navigator.open({
    kind: 'dialog',
    name: 'audit_help',
    closesBeside: true,
    // The entry given here is the dialog's own, so the button closes the dialog and leaves the
    // page open.
    view: (entry) => (
      <NoticeBox title="稽核说明" actions={<Button onClick={() => entry.close()}>我知道了</Button>}>
        {help.map(([question, answer]) => (
          <div key={question} className={styles.help}>
            <b>{question}</b>
            <p>{answer}</p>
          </div>
        ))}
      </NoticeBox>
    ),
  });
}
