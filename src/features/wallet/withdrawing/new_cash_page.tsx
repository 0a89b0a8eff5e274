/*
 * Lets a person withdraw to a bank card or to the NX wallet, on two tabs below a card with the
 * balances. One TabPosition drives the tab bar, the panels and the colour of the card. Each tab
 * has its own WithdrawalController with its own rules, so an amount typed in one doesn't reach the
 * other. Both draw on the withdrawable balance from the user store, which is refreshed when the
 * page opens.
 */
import { ArrowLeftRight, ChevronRight, Coins, Landmark } from 'lucide-react';
import { useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore, useValue } from '@/core/state/use_store';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { GroundCard } from '@/shared/cards/ground_card';
import { LedgerAction } from '@/shared/money/ledger_action';
import { knownYuan, price } from '@/shared/money/money';
import { NxWallet } from '@/shared/paying/nx_wallet';
import { BankAccountCard } from './bank_account_card';
import styles from './new_cash_page.module.css';
import { WithdrawalController } from './withdrawal_controller';
import { WithdrawalForm } from './withdrawal_form';
import formStyles from './withdrawal_form.module.css';
import { bankRules, feeShare, nxRules } from './withdrawal_rules';
import { WithdrawalTimeUtils } from './withdrawal_time_utils';

/**
 * The order matters: NewCashPage takes index 0 for the bank tab when it colours the card. The
 * views are functions, so the components declared further down are only looked up when a panel is
 * drawn.
 */
const tabs = [
  { label: '银行卡提现', icon: Landmark, view: () => <BankWithdrawalTab /> },
  { label: 'NX币提现', icon: Coins, view: () => <NXWithdrawalTab /> },
];

/**
 * Shared by the page and both tabs, so the card and the forms read the same figures. Without a
 * user each is undefined, which the form takes as not yet known, not as zero.
 */
const useMoney = () =>
  useStore(BlocObj.user, ({ user }) => ({
    balance: user?.balance,
    withdrawable: user?.withdrawable_balance,
    locked: user?.locked_balance,
  }));

/** Takes money out of the wallet. */
export function NewCashPage() {
  // One object for TabBar and TabPanels; with one each, a tap on the bar would not move the
  // panels.
  const [at] = useState(() => new TabPosition());
  // Subscribes to the index, so a change of tab redraws the card in the other colour.
  const isBank = useValue(at.index) === 0;
  const { balance, withdrawable, locked } = useMoney();
  useEffect(() => void UserSessionService.refreshUserInfo(), []);
  return (
    <Scaffold title="收益提现" account actions={<LedgerAction />}>
      <div className={styles.head}>
        <GroundCard ground={isBank ? '--money-bank' : '--money-nx'}>
          <p>
            余额<b>¥{knownYuan(balance)}</b>
          </p>
          <p className={styles.free}>可提现余额</p>
          <strong data-testid="withdrawable">¥{knownYuan(withdrawable)}</strong>
          <p className={styles.held}>
            不可提现余额<b>¥{knownYuan(locked)}</b>
            <button type="button" onClick={() => void navigator.push('/my/audit')}>
              查看稽核
              <Icon of={ChevronRight} size={14} />
            </button>
          </p>
        </GroundCard>
        <TabBar at={at} tabs={tabs} look="segments" />
      </div>
      <TabPanels at={at} items={tabs} keyOf={({ label }) => label} panel={({ view }) => view()} flowing />
    </Scaffold>
  );
}

/**
 * '6200000000001234' becomes '**** **** **** 1234'. The mask has a fixed width and doesn't tell
 * how long the number is.
 */
const lastDigits = (card: string) => `**** **** **** ${card.slice(-4)}`;

/**
 * Works with whole yuan: bankRules has a step of 100 fen and rounds, so 80050 fen available are
 * offered as 80000. The limits and the fee in the tips come from the same rules that the
 * controller checks, so a change there reaches both.
 */
function BankWithdrawalTab() {
  const entry = useEntry();
  const [withdrawal] = useState(() => new WithdrawalController(bankRules, entry));
  return (
    <WithdrawalForm
      withdrawal={withdrawal}
      available={useMoney().withdrawable}
      all="全部提现"
      to={<BankAccountCard invitation="添加银行卡" cardText={lastDigits} />}
      tips={[
        `单次提现金额: ${price(bankRules.least)}元 ~ ${price(bankRules.most)}元`,
        '提现金额只支持整数，小数部分不能提现',
        `提现手续费: ${feeShare(bankRules)}`,
        '预计到账时间: 24小时内',
        '请确保银行卡信息正确',
      ]}
    />
  );
}

/**
 * Holds two stores: the controller for the amount and NxWallet for the wallet that the card opens.
 * The amount must be a multiple of 20000 fen, so 35050 fen available let "最大金额" fill in 20000. The
 * fee of 15 in a thousand reads as 1.5%.
 */
function NXWithdrawalTab() {
  const entry = useEntry();
  const [withdrawal] = useState(() => new WithdrawalController(nxRules, entry));
  // Made once, as the effect below depends on it; a new wallet at each render would load again
  // each time.
  const [wallet] = useState(() => new NxWallet());
  // Redraws the tab when the wallet's state changes, which lets the text on the card follow the
  // url.
  const { url } = useStore(wallet);
  useEffect(() => void wallet.load(), [wallet]);
  return (
    <div className={styles.nx}>
      <WithdrawalForm
        withdrawal={withdrawal}
        available={useMoney().withdrawable}
        all="最大金额"
        to={
          <Card>
            <button type="button" className={formStyles.to} onClick={() => void wallet.open()}>
              <IconBox of={ArrowLeftRight} hue="var(--brand)" size={44} />
              <div>
                <b>NX钱包</b>
                <p>{url === '' ? '正在加载钱包信息...' : '点击查看钱包详情'}</p>
              </div>
              <span className={styles.look}>查看</span>
            </button>
          </Card>
        }
        tips={[
          `提现金额: ${price(nxRules.least)}元~${price(nxRules.most)}元，且为${price(nxRules.step)}的倍数`,
          `提现手续费: ${feeShare(nxRules)}`,
          `提现时间: ${WithdrawalTimeUtils.hours}`,
          'NX钱包无需创建账号，自动绑定',
          <button
            key="help"
            type="button"
            className={styles.help}
            onClick={() => void navigator.push('/my/onlineservice')}
          >
            如有疑问，请联系客服
          </button>,
        ]}
      />
    </div>
  );
}
