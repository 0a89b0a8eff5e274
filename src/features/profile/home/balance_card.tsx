import { Share2, Wallet } from 'lucide-react';
import { go, goSignedIn } from '@/core/router/go';
import { IconBox } from '@/kit/widgets/icon_box';
import { knownYuan } from '@/shared/money/money';
import styles from './balance_card.module.css';

/** The wallet beside what may fill it. */
export const ProfileBalanceCard = ({ balance }: { balance: number | undefined }) => (
  <section className={styles.halves}>
    <button type="button" onClick={goSignedIn('/my/recharge')}>
      <IconBox of={Wallet} hue="var(--brand)" />
      <span className={styles.words}>
        钱包余额
        <b className={styles.money} data-testid="wallet_balance">
          ¥{knownYuan(balance)}
        </b>
      </span>
    </button>
    <button type="button" onClick={go('/my/publicity')}>
      <IconBox of={Share2} hue="#e8730c" />
      <span className={styles.words}>
        分享赚钱
        <b>邀友得返利</b>
      </span>
    </button>
  </section>
);
