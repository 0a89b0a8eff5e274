/*
 * Offers a bank withdrawal from the whole account balance on a single page. The user store
 * supplies the balance and the saved bank account, while a WithdrawalController made with
 * singleRules holds the typed amount and sends it. WithdrawalForm joins the two and stays locked
 * until the saved account can be read.
 */
import { useEffect, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Scaffold } from '@/kit/widgets/scaffold';
import { GroundCard } from '@/shared/cards/ground_card';
import { LedgerAction } from '@/shared/money/ledger_action';
import { knownYuan, price } from '@/shared/money/money';
import { readBankAccount } from './bank_account';
import { BankAccountCard } from './bank_account_card';
import styles from './new_cash_page.module.css';
import { WithdrawalController } from './withdrawal_controller';
import { WithdrawalForm } from './withdrawal_form';
import { feeShare, mostText, singleRules } from './withdrawal_rules';

/**
 * With eight characters or fewer the two ends would cover the whole number, so it stays as it is.
 * '6200000000001234' becomes '6200 **** **** 1234'.
 */
const bothEnds = (card: string) => (card.length <= 8 ? card : `${card.slice(0, 4)} **** **** ${card.slice(-4)}`);

/** The withdrawal to a bank card on one page, to which notices and advertisements lead. */
export function CashPage() {
  const entry = useEntry();
  // Kept in state so that the typed amount outlives a re-render, such as the one after the balance
  // arrives.
  const [withdrawal] = useState(() => new WithdrawalController(singleRules, entry));
  const { balance, payment } = useStore(BlocObj.user, ({ user }) => ({
    balance: user?.balance,
    payment: user?.payment ?? '',
  }));
  // The void makes the effect return undefined; React would take a returned promise for a cleanup
  // function.
  useEffect(() => void UserSessionService.refreshUserInfo(), []);
  return (
    <Scaffold title="收益提现" account actions={<LedgerAction />}>
      <div className={styles.head}>
        <GroundCard ground="--money-bank">
          <p>账户余额</p>
          <strong>¥{knownYuan(balance)}</strong>
        </GroundCard>
      </div>
      <WithdrawalForm
        withdrawal={withdrawal}
        available={balance}
        canSend={readBankAccount(payment) !== undefined}
        to={<BankAccountCard invitation="设置提现银行卡" cardText={bothEnds} />}
        tipsTitle="提现说明"
        tips={[
          `满${price(singleRules.least)}元即可申请提现`,
          `单次提现金额最高${mostText(singleRules)}元`,
          '预计24小时内到账',
          `提现需收取${feeShare(singleRules)}手续费`,
        ]}
      />
    </Scaffold>
  );
}
