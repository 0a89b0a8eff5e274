/*
 * Offers a row of buttons that open the ranking boards as pages. The entries of shortcuts supply
 * the label, note, icon and style class of each button, and a tap hands the entry's ranking to
 * open.
 */
import { Heart, type LucideIcon, MessageCircle, Trophy } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { Icon } from '@/kit/widgets/icon';
import { CommunityRankBoard, type Ranking } from './rank_board';
import styles from './rank_shortcuts.module.css';

const shortcuts: readonly { ranking: Ranking; title: string; note: string; icon: LucideIcon }[] = [
  { ranking: 'like', title: '点赞榜', note: '人气巅峰', icon: Heart },
  { ranking: 'comment', title: '评论榜', note: '热议神帖', icon: MessageCircle },
  { ranking: 'reward', title: '打赏榜', note: '大佬鼎力', icon: Trophy },
];

const open = (ranking: Ranking): void => {
  // The view closes over the ranking. args carries the same value, since the page name is the same
  // for the three boards and can't tell them apart.
  const view = () => <CommunityRankBoard ranking={ranking} />;
  navigator.open({ kind: 'page', name: 'community_rank', args: ranking, view });
};

/** The ways to the three rankings. */
export const CommunityRankShortcuts = () => (
  <div className={styles.row}>
    {shortcuts.map(({ ranking, title, note, icon }) => (
      <button key={ranking} type="button" className={styles[ranking]} onClick={() => open(ranking)}>
        <span>
          <Icon of={icon} size={18} />
        </span>
        <span>
          <b>{title}</b>
          <small>{note}</small>
        </span>
      </button>
    ))}
  </div>
);
