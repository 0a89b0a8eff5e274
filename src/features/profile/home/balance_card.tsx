import { Share2, Wallet } from 'lucide-react';
import { yuan } from '@/shared/money/money';
import { Icon } from '@/shared/widgets/icon';
import { go, goSignedIn } from '../go';
import styles from './balance_card.module.css';

/** The wallet beside what may fill it. */
export const ProfileBalanceCard = ({ balance }: { balance: number }) => (
  <section className={styles.halves}>
    <button type="button" className={styles.wallet} onClick={goSignedIn('/my/recharge')}>
      <span className={styles.box}>
        <Icon of={Wallet} size={22} />
      </span>
      <span className={styles.words}>
        钱包余额
        <b className={styles.money} data-testid="wallet_balance">
          ¥{yuan(balance)}
        </b>
      </span>
    </button>
    <button type="button" className={styles.share} onClick={go('/my/publicity')}>
      <span className={styles.box}>
        <Icon of={Share2} size={22} />
      </span>
      <span className={styles.words}>
        分享赚钱
        <b>好友开会员得返利</b>
      </span>
    </button>
  </section>
);
