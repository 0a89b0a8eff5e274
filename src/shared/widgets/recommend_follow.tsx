/*
 * Offers a few creators, all chosen at first, and follows the chosen ones with one button. A tap
 * on a card takes a creator out or puts them back; the button checks the sign-in, sends the
 * follows in turn and then calls `onFollowed`. Each follow that succeeds is also written to the
 * shared `viewerMarks`.
 */
import { Check, Plus, UsersRound } from 'lucide-react';
import { useState } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { SocialAPI } from '@/core/services/api_community';
import { UserSessionService } from '@/core/services/user_session_service';
import { viewerMarks } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { User } from '@/domain/models/user';
import { CardFrame, ownTap } from '../cards/card_frame';
import { UserAvatar } from '../pictures/user_avatar';
import { ToastService } from '../toast/toast_service';
import { ProfilePrivilegeHelper } from '../utils/profile_privilege_helper';
import { Button } from './button';
import { Icon } from './icon';
import styles from './recommend_follow.module.css';

interface RecommendFollowPageProps {
  /** Over a black feed. */
  isDark?: boolean;
  /** The chosen creators have been asked for: whatever shows their works loads anew. */
  onFollowed: () => void;
}

const most = 6;

/** Follows one after the other; the person hears why somebody could not be followed. */
async function follow(ids: readonly number[]): Promise<void> {
  // The first refusal ends the round: of three creators with the second refused, the first stays
  // followed and the third is never asked for. This way the person gets one message, not one for
  // each creator.
  for (const id of ids) {
    const { code, error } = await SocialAPI.addFollow(id);
    if (code === 1) {
      // The service has agreed already, so the mark is set directly and there is nothing to take
      // back.
      viewerMarks.set(`followed user ${id}`, true);
      continue;
    }
    ToastService.error(error ? `关注失败，${error}` : '关注失败');
    return;
  }
}

/** Creators to begin with, in the place of a feed that has nothing to show. */
export function RecommendFollowPage({ isDark, onFollowed }: RecommendFollowPageProps) {
  // Taken once, so the cards do not change under the person's finger, and `chosen` keeps matching
  // them, if the cache is filled anew meanwhile.
  const [users] = useState(() => CatalogCache.followTopUsers.slice(0, most));
  const [chosen, setChosen] = useState<readonly number[]>(() => users.map(({ id }) => id));
  const [busy, setBusy] = useState(false);

  // Builds a new array, as React would not see a change inside the old one. Whoever is put back
  // goes to the end and is followed last: 1, 2, 3 becomes 1, 3 and then 1, 3, 2.
  const toggle = (id: number) => setChosen(chosen.includes(id) ? chosen.filter((one) => one !== id) : [...chosen, id]);
  const followAll = async () => {
    // No callback is handed over, so signing in does not resume the follows from here; `chosen` is
    // kept for another press.
    if (!UserSessionService.checkLogin()) return;
    setBusy(true);
    await follow(chosen);
    setBusy(false);
    // Called after a refusal too, since `follow` reports it and returns normally; some creators
    // may have been followed before it.
    onFollowed();
  };
  // Without any creators the button and the hint are left out, and just the heading and its text
  // remain.
  return (
    <div className={styles.panel} data-theme={isDark ? 'dark' : undefined} data-testid="recommend_follow">
      <span className={styles.badge}>
        <Icon of={UsersRound} size={26} />
      </span>
      <h2>发现精彩创作者</h2>
      <p>他们在{ServerConfig.appName}分享了很多优质内容</p>
      <div className={styles.users}>
        {users.map((user) => (
          <Creator key={user.id} user={user} isChosen={chosen.includes(user.id)} onToggle={() => toggle(user.id)} />
        ))}
      </div>
      {users.length > 0 && (
        <Button wide busy={busy} disabled={chosen.length === 0} onClick={() => void followAll()}>
          {chosen.length === 0 ? (
            '请选择要关注的用户'
          ) : (
            <>
              <Icon of={Plus} size={18} />
              一键关注 ({chosen.length})
            </>
          )}
        </Button>
      )}
      {chosen.length > 0 && <small>点击头像可取消选择</small>}
    </div>
  );
}

interface CreatorProps {
  user: User;
  isChosen: boolean;
  onToggle: () => void;
}

/**
 * The label names what a press will do, not how things stand: a chosen creator's card offers not
 * to follow them.
 */
const Creator = ({ user, isChosen, onToggle }: CreatorProps) => {
  const { id, username, ext_info: counts } = user;
  // Long and short videos are counted together: 12 and 30 give 42.
  const works = counts.long_video_count + counts.short_video_count;
  return (
    <CardFrame
      label={`${isChosen ? '不关注' : '关注'}${username}`}
      onPress={onToggle}
      className={`${styles.user} ${isChosen ? styles.chosen : ''}`}
    >
      <span className={styles.face}>
        <UserAvatar size={60} address={ProfilePrivilegeHelper.avatarUrlForUserId(id)} fallbackKey={id} />
        <i>
          <Icon of={isChosen ? Check : Plus} size={12} />
        </i>
      </span>
      <b>{username}</b>
      <span className={styles.counts}>
        {works}个视频 · {FormatUtils.formatNum(counts.fans)}粉丝
      </span>
      <Button look="line" size="small" className={ownTap} onClick={() => void navigator.push('/user', { user })}>
        查看作品
      </Button>
    </CardFrame>
  );
};
