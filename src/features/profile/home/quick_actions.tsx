/*
 * Draws a card with four shortcuts to membership, recharge, withdrawal and game transfer. The list
 * is fixed at load, and each button runs the handler of its entry.
 */
import { ArrowLeftRight, Banknote, Crown, HandCoins, type LucideIcon } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Icon } from '@/shared/widgets/icon';
import { Card } from '@/shared/widgets/rows';
import { go, goSignedIn } from './go';
import styles from './quick_actions.module.css';

const actions: readonly { label: string; icon: LucideIcon; hue: string; run: () => void }[] = [
  { label: '购买会员', icon: Crown, hue: '#e29a00', run: go('/my/vip') },
  { label: '钱包充值', icon: Banknote, hue: '#12a37f', run: goSignedIn('/my/recharge') },
  { label: '收益提现', icon: HandCoins, hue: '#2e86e6', run: goSignedIn('/my/newcashpage') },
  { label: '游戏转换', icon: ArrowLeftRight, hue: '#9160e0', run: goSignedIn('/my/moneyconvert') },
];

/**
 * The label doubles as React key, so two entries must not share one. The colour travels as a CSS
 * custom property, which the React style type does not know, hence the cast.
 */
export const ProfileQuickActions = () => (
  <Card className={styles.card}>
    {actions.map(({ label, icon, hue, run }) => (
      <button key={label} type="button" onClick={run}>
        <span className={styles.box} style={{ '--hue': hue } as CSSProperties}>
          <Icon of={icon} size={22} />
        </span>
        {label}
      </button>
    ))}
  </Card>
);
