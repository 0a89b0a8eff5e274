/*
 * Offers up to six creators, all selected at first, and follows the selected ones with a single
 * button. Candidates come from the catalog cache, without the viewer and without those already
 * followed. A tap on a card changes nothing but the local selection. The button sends the follow
 * requests, marks the ones that succeeded and then waits for `onFollowed`; the displayed list
 * stays frozen until that has finished.
 */
import { Check, Plus, UsersRound } from 'lucide-react';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { ServerConfig } from '@/core/globals/server_config';
import { SocialAPI } from '@/core/services/api/api_social';
import { loadFollowTopUsers } from '@/core/services/follow_top_users';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { useWatched } from '@/core/state/watched';
import { FormatUtils } from '@/core/utils/format_utils';
import type { User } from '@/domain/models/user';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { CardFrame, ownTap } from '../cards/card_frame';
import { openPerson } from './open_person';
import styles from './recommend_follow.module.css';
import { mayFollow } from './use_may_follow';
import { UserAvatar } from './user_avatar';

interface RecommendFollowPageProps {
  /** Over a black feed. */
  isDark?: boolean;
  /** The chosen creators have been asked for: whatever shows their works loads anew. */
  onFollowed: () => Promise<unknown>;
}

const most = 6;

/**
 * A mark set in this session wins over the record, even when it is false; `is_follow` counts only
 * where no mark exists.
 */
const isFollowed = ({ id, ext_info }: User): boolean => viewerMarks.get(marks.followedUser(id)) ?? ext_info.is_follow;

/** Follows them all; the person hears why somebody could not be followed, and the others still are. */
async function follow(ids: readonly number[]): Promise<void> {
  // The requests run side by side, yet the answers keep the order of `ids`, which lets the loop
  // below pair them by position.
  const answers = await Promise.all(ids.map((id) => SocialAPI.addFollow(id)));
  // The viewer may have signed out while the requests ran; then neither marks nor messages follow.
  if (!BlocObj.user.isLogin) return;
  for (const [at, { code }] of answers.entries()) if (code === 1) viewerMarks.set(marks.followedUser(ids[at]!), true);
  // Several refusals give one message, with the reason of the first in the order of `ids`.
  const refusal = answers.find(({ code }) => code !== 1);
  if (refusal) ToastService.error(refusal.error ? `关注失败，${refusal.error}` : '关注失败');
}

/** Creators to begin with, in the place of a feed that has nothing to show. */
export function RecommendFollowPage({ isDark, onFollowed }: RecommendFollowPageProps) {
  const known = useWatched(CatalogCache, ({ followTopUsers }) => followTopUsers);
  const viewer = useStore(BlocObj.user, ({ user }) => user?.id);
  // The snapshot is a count, compared by value, so a changed mark draws the page again only if it
  // alters how many known creators are followed. The number itself is not used.
  useSyncExternalStore(viewerMarks.subscribe, () => known.filter(isFollowed).length);
  // A ref rather than state: it is refilled during drawing and must keep its last list while
  // `busy` is true.
  const strangers = useRef<readonly User[]>([]);
  // Holds the ids taken out of the selection, not those in it, so a creator who newly appears is
  // selected without further work.
  const [left, setLeft] = useState<readonly number[]>([]);
  const [hasFailed, setFailed] = useState(false);
  const [busy, setBusy] = useState(false);
  // Nobody else comes into their places while it is open what their works bring.
  if (!busy) strangers.current = known.filter((user) => mayFollow(viewer, user.id) && !isFollowed(user)).slice(0, most);
  const users = strangers.current;
  const load = useCallback(async () => {
    setFailed(false);
    setFailed(!(await loadFollowTopUsers()));
  }, []);
  // An already filled cache is used as it is. `load` keeps its identity, so this runs on mount and
  // not after each drawing.
  useEffect(() => {
    if (CatalogCache.followTopUsers.length === 0) void load();
  }, [load]);

  // With users 3, 5 and 8 and `left` holding 5, the chosen ids are 3 and 8.
  const chosen = users.map(({ id }) => id).filter((id) => !left.includes(id));
  const toggle = (id: number) => setLeft(left.includes(id) ? left.filter((one) => one !== id) : [...left, id]);
  const followAll = async () => {
    if (!UserSessionService.checkLogin()) return;
    // Must come before `follow`: the marks it sets would otherwise filter the followed creators
    // out of the list at once, while `onFollowed` is still loading.
    setBusy(true);
    await follow(chosen);
    await onFollowed();
    setBusy(false);
  };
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
      {users.length === 0 && hasFailed && (
        <Button look="line" onClick={() => void load()}>
          重新加载
        </Button>
      )}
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

const Creator = ({ user, isChosen, onToggle }: CreatorProps) => {
  const { id, username, ext_info: counts } = user;
  const works = counts.long_video_count + counts.short_video_count;
  return (
    <CardFrame
      label={`${isChosen ? '不关注' : '关注'}${username}`}
      onPress={onToggle}
      className={`${styles.user} ${isChosen ? styles.chosen : ''}`}
    >
      <span className={styles.face}>
        <UserAvatar size={60} id={id} />
        <i>
          <Icon of={isChosen ? Check : Plus} size={12} />
        </i>
      </span>
      <b>{username}</b>
      <span className={styles.counts}>
        {works}个视频 · {FormatUtils.formatNum(counts.fans)}粉丝
      </span>
      <Button look="line" size="small" className={ownTap} onClick={() => openPerson({ user })}>
        查看作品
      </Button>
    </CardFrame>
  );
};
