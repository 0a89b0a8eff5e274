/*
 * Lets the person choose an amount to top up and starts its payment. The chosen amount is the
 * page's own state: the grid sets it, and the footer shows it and hands it to the payment chooser
 * together with the wallet. The balance and the first top-up flag come from the shared user store,
 * which the page asks to have refreshed when it opens. That flag decides whether the gift of
 * membership days is named in the banner, the grid and the footer.
 */
import { ChevronRight, Gamepad2, Gift, HandHeart, Radio, SquarePlay } from 'lucide-react';
import { useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Card, Heading } from '@/kit/widgets/rows';
import { BarAction, Scaffold } from '@/kit/widgets/scaffold';
import { Points } from '@/shared/cards/info_cards';
import { knownYuan, price } from '@/shared/money/money';
import { PayDock } from '@/shared/money/pay_dock';
import { AnnouncementBanner } from '@/shared/notices/announcement_banner';
import { choosePayment } from '@/shared/paying/choose_payment';
import { NxWallet } from '@/shared/paying/nx_wallet';
import { AmountsGrid } from '../amounts/amounts_grid';
import styles from './recharge_page.module.css';

/** In fen. */
const amounts = [100, 200, 300, 400, 500, 800, 1000, 2000, 5000, 8000, 10000].map((yuan) => yuan * 100);

/** The days of membership that a first top-up brings. */
const bonusDays = (money: number): number => (money <= 80_000 ? 6 : money <= 200_000 ? 10 : 14);

/**
 * The label is also the key of its list item, so no two may be the same.
 */
const uses = [
  { icon: Gamepad2, label: '玩游戏' },
  { icon: SquarePlay, label: '购买视频' },
  { icon: Radio, label: '直播打赏' },
  { icon: HandHeart, label: '社区打赏' },
];

export function RechargePage() {
  // Made once and kept, so that the wallet loaded below is the same one that the payment chooser
  // gets.
  const [wallet] = useState(() => new NxWallet());
  // The first amount, 10000 fen or 100 yuan, is chosen from the start, so the pay button has a sum
  // before anything is tapped. This needs the list of amounts to stay non-empty.
  const [money, setMoney] = useState(amounts[0]!);
  // Until a user is known, the top-up counts as the first one and the gift is shown. The balance
  // stays undefined then, rather than zero, and knownYuan is given it as it is.
  const { balance, isFirst } = useStore(BlocObj.user, ({ user }) => ({
    balance: user?.balance,
    isFirst: user?.first_pay ?? true,
  }));
  // Neither request is waited for: the page draws at once with what the store holds, and the two
  // don't hold each other up.
  useEffect(() => {
    void UserSessionService.refreshUserInfo();
    void wallet.load();
  }, [wallet]);

  // The note in the grid is worked out for the amount it is given, not for the chosen one. The
  // limits are in fen and belong to the lower step: 800 yuan is 80000 and brings 6 days, 1000 and
  // 2000 yuan bring 10, and 5000 yuan brings 14.
  const bonus = (amount: number) => (
    <>
      <i className={styles.first}>首充</i>
      <span>送{bonusDays(amount)}天VIP</span>
    </>
  );
  // The price on the pay button, the gift beside it and the payment request all read the same
  // money, so what is paid is what the grid marks as chosen.
  return (
    <Scaffold
      title="充值"
      account
      actions={<BarAction onPress={() => void navigator.push('/my/transaction')}>订单明细</BarAction>}
      header={
        <AnnouncementBanner
          announcementType={8}
          height={25}
          backgroundColor="var(--good-tint)"
          textColor="var(--good)"
          icon={Gift}
          iconColor="var(--good)"
          defaultText={isFirst ? '首次充值送会员天数，到账后立即生效' : undefined}
        />
      }
      footer={
        <PayDock
          note="充值金额完成稽核后才可提现"
          onPay={() => void choosePayment({ planId: 0, money, kind: 'pay' }, wallet)}
        >
          <span className={styles.pay}>
            立即支付 ¥{price(money)}
            {isFirst && <small>首充赠送{bonusDays(money)}天VIP</small>}
          </span>
        </PayDock>
      }
    >
      <div className={styles.cards}>
        <Card className={styles.left}>
          <p>
            可用余额
            <b data-testid="balance">¥{knownYuan(balance)}</b>
          </p>
          <button type="button" onClick={() => void navigator.push('/my/income')}>
            明细
            <Icon of={ChevronRight} size={14} />
          </button>
        </Card>
        <Card className={styles.part}>
          <Heading>选择充值金额</Heading>
          <AmountsGrid amounts={amounts} chosen={money} onChoose={setMoney} note={isFirst ? bonus : undefined} />
        </Card>
        <Later>
          <Card className={styles.part}>
            <Heading>钱包用途</Heading>
            <ul className={styles.uses}>
              {uses.map(({ icon, label }) => (
                <li key={label}>
                  <Icon of={icon} size={24} />
                  {label}
                </li>
              ))}
            </ul>
          </Card>
          <Card className={styles.part}>
            <Heading>支付问题</Heading>
            <Points
              of={[
                '如多次支付失败，请尝试其他支付方式或稍后再试。',
                '支付成功后一般30分钟内到账，超过一个小时未到账请联系客服处理。',
              ]}
            />
          </Card>
        </Later>
      </div>
    </Scaffold>
  );
}
