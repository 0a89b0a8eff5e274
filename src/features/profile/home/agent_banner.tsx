import { ChevronRight, Flame } from 'lucide-react';
import { go } from '@/core/router/go';
import { Icon } from '@/kit/widgets/icon';
import styles from './agent_banner.module.css';

/** The way to the agent programme. */
export const ProfileAgentBanner = () => (
  <button type="button" className={styles.banner} onClick={go('/my/agent')}>
    <span className={styles.box}>
      <Icon of={Flame} size={22} filled />
    </span>
    <span className={styles.words}>
      <b>代理计划</b>
      <span>等级、返利比例和条件</span>
    </span>
    <Icon of={ChevronRight} />
  </button>
);
