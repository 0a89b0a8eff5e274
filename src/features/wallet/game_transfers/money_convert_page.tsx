/*
 * Shows the wallet beside one game platform and starts the moves of money between them. One
 * `GameWallets` store is made here and shared by the platform selector, the balance and the
 * refresh and retry buttons, while the wallet's own balance comes from the user store. A transfer
 * for one platform opens another page with the choice as route arguments. Taking the money back
 * from all games happens here instead: login check, question, payment, then a dialog with the
 * outcome.
 */
import { ArrowDown, ArrowUp, ChevronRight, Gamepad2, Info, RotateCw, Undo2, Wallet } from 'lucide-react';
import { useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { PlainRoute } from '@/core/router/routes';
import { useRenewal } from '@/core/router/use_renewal';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { looseObject } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { TipsCard } from '@/shared/cards/info_cards';
import { LedgerAction } from '@/shared/money/ledger_action';
import { knownYuan, yuan } from '@/shared/money/money';
import { payOnce } from '@/shared/paying/pay_once';
import styles from './game_transfers.module.css';
import { GameWallets } from './game_wallets';
import { PlatformSelector } from './platform_selector';
import { recycleResult } from './recycle_result';

/** The wallet and the game platforms side by side. */
export function MoneyConvertPage() {
  // Kept for the life of the page, so the chosen platform survives new renders.
  const [wallets] = useState(() => new GameWallets());
  useEffect(() => void wallets.load(), [wallets]);
  // `refresh` leaves the last sums on the screen while it asks, whereas `askAgain` behind the
  // buttons puts the spinner there first.
  useRenewal(['money'], () => wallets.refresh(), true);

  return (
    <Scaffold title="游戏转换" account actions={<LedgerAction />}>
      <div className={styles.cards}>
        <Purse />
        <GameAccount wallets={wallets} />
        <TipsCard
          title="温馨提示"
          tips={['转入游戏后可用于游戏内消费', '游戏余额可随时转回钱包', '钱包余额可提现或充值会员']}
        />
        <button type="button" className={styles.past} onClick={() => void navigator.push('/my/convert_order')}>
          查看转换记录
          <Icon of={ChevronRight} size={16} />
        </button>
      </div>
    </Scaffold>
  );
}

interface PartProps {
  wallets: GameWallets;
}

/** The money in the wallet. */
function Purse() {
  // Undefined while there is no user, which is why it goes through `knownYuan` and not `yuan`.
  const balance = useStore(BlocObj.user, ({ user }) => user?.balance);
  // The route opens only when `checkLogin` returns true; otherwise the press goes no further here.
  const openSignedIn = (route: PlainRoute) => {
    if (UserSessionService.checkLogin()) void navigator.push(route);
  };
  return (
    <Card className={styles.card}>
      <header>
        <IconBox of={Wallet} hue="var(--calm)" />
        <div>
          <h2>钱包余额</h2>
          <p>可用于续费会员/转入游戏等</p>
        </div>
        <Button look="tint" size="small" onClick={() => confirmRecycling()}>
          <Icon of={Undo2} size={14} />
          一键回收
        </Button>
      </header>
      <p className={styles.balance} data-testid="balance">
        ¥{knownYuan(balance)}
      </p>
      <div className={styles.ways}>
        <Button size="middle" onClick={() => openSignedIn('/my/recharge')}>
          充值
        </Button>
        <Button look="line" size="middle" onClick={() => openSignedIn('/my/newcashpage')}>
          提现
        </Button>
      </div>
    </Card>
  );
}

/** The money on the chosen game platform. */
function GameAccount({ wallets }: PartProps) {
  // This component does not subscribe to the wallets, so the selection has to be read at the
  // press; read during rendering, it could be the platform chosen before. The page it opens builds
  // a store of its own from these arguments, and a choice made there does not come back.
  const transfer = (rollin: boolean) => {
    const { platform_code, name } = wallets.state.selected;
    void navigator.push('/my/moneyconvert_convert', { rollin, platform_code, platform_name: name });
  };
  return (
    <Card className={styles.card}>
      <header>
        <IconBox of={Gamepad2} hue="var(--play)" />
        <div>
          <h2>游戏账户</h2>
        </div>
        <Button look="plain" size="small" onClick={() => void wallets.askAgain()}>
          <Icon of={RotateCw} size={14} />
          刷新
        </Button>
      </header>
      <PlatformSelector wallets={wallets} />
      <GameBalance wallets={wallets} />
      <p className={styles.note}>
        <Icon of={Info} size={14} />
        游戏中使用的余额将在退出游戏后5分钟内退回
      </p>
      <div className={styles.ways}>
        <Button look="plain" size="middle" className={styles.in} onClick={() => transfer(true)}>
          <Icon of={ArrowDown} size={16} />
          转入游戏
        </Button>
        <Button look="plain" size="middle" className={styles.out} onClick={() => transfer(false)}>
          <Icon of={ArrowUp} size={16} />
          转出余额
        </Button>
      </div>
    </Card>
  );
}

function GameBalance({ wallets }: PartProps) {
  // Subscribes to the money alone, as the list of platforms has no part in what is drawn here.
  const money = useStore(wallets, (state) => state.money);
  if (money === 'asking')
    return (
      <p className={`${styles.asking} ${styles.sums}`} role="status">
        <Spinner size={14} brand />
        查询中...
      </p>
    );
  if (money === 'failed')
    return (
      <button type="button" className={styles.retry} onClick={() => void wallets.askAgain()}>
        查询失败，点击重试
      </button>
    );
  // Past the two checks `money` is an object with both sums in fen: a `transferable` of 12345
  // reads ¥123.45.
  return (
    <div className={styles.figures}>
      <p>
        可转出<b className={styles.free}>¥{yuan(money.transferable)}</b>
      </p>
      <p>
        游戏中<b className={styles.held}>¥{yuan(money.inGame)}</b>
      </p>
    </div>
  );
}

/**
 * The login is checked before the question is asked, and nothing is sent until the person
 * confirms, since `recycle` runs from the dialog's callback.
 */
function confirmRecycling(): void {
  if (!UserSessionService.checkLogin()) return;
  void KxDialog.showCustomDialog(() => void recycle(), {
    title: '确认回收',
    text: '确定要一键回收所有游戏余额到钱包余额吗？',
    yes: '确认回收',
  });
}

/**
 * Ends in one of three ways: silently when `payOnce` gives nothing, with the reason when refused,
 * or with a summary. Unlike a single transfer it names neither sum nor platform.
 */
async function recycle(): Promise<void> {
  const recovery = await payOnce({ kind: 'out of all games' }, { loading: '正在回收...' });
  if (!recovery) return;
  if (recovery.state === 'refused') return KxDialog.alert(recovery.reason, { title: '回收失败' });
  // A payment can count as done without an answer at hand. There are no results by platform then,
  // so a general text sends the person to the transfer records for the amount.
  const text = recovery.answer
    ? recycleResult(looseObject(recovery.answer.data))
    : '余额已回到钱包，金额以转换记录为准';
  KxDialog.alert(text, { title: '回收完成' });
}
