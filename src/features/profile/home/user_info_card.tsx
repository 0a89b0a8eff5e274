/*
 * Shows who is signed in, or an invitation to sign in. A signed-in account can still be without
 * its data; the card is then drawn from an empty user, and a separate flag tells the parts that
 * must not take that placeholder for a person. Names, avatar and review marks go through a shared
 * helper, and the membership line depends on the clock of the phone.
 */
import { BadgeCheck, ChevronRight, UserRound } from 'lucide-react';
import type { CSSProperties } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { ServerConfig } from '@/core/globals/server_config';
import { go } from '@/core/router/go';
import { UserSessionService } from '@/core/services/user_session_service';
import { useWatched } from '@/core/state/watched';
import { FormatUtils } from '@/core/utils/format_utils';
import { User } from '@/domain/models/user';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card, Words } from '@/kit/widgets/rows';
import { phone } from '@/platform/phone';
import { OwnAvatar } from '@/shared/people/own_avatar';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { ReviewBadge } from '../review_badge';
import { useDrafts } from '../use_drafts';
import { LikeDialog } from './like_dialog';
import styles from './user_info_card.module.css';

export function ProfileUserInfoCard({ user, isLogin }: { user: User | undefined; isLogin: boolean }) {
  if (!isLogin) return <Invitation />;
  // With the empty user the card keeps its shape while the data is awaited, and the sums need no
  // checks for undefined.
  return <Person user={user ?? User.empty} isKnown={user !== undefined} />;
}

const Invitation = () => (
  <Card className={styles.invitation}>
    <span className={styles.nobody}>
      <Icon of={UserRound} size={34} />
    </span>
    <h2>欢迎来到{ServerConfig.appName}</h2>
    <p>登录后更懂你，内容更有趣</p>
    <Button size="middle" className={styles.enter} onClick={go('/login', { just_close_loginsuccess: true })}>
      登录/注册
    </Button>
  </Card>
);

/**
 * The flag guards what would act on a wrong person: drafts, the link to the home page, the likes
 * dialog and the membership text. The buttons for editing, works, fans and follows need no user
 * and work at once.
 */
function Person({ user, isKnown }: { user: User; isKnown: boolean }) {
  // Hooks must run on every render, so the placeholder is kept out through the argument, not by
  // skipping the call.
  useDrafts(isKnown ? user : undefined);
  const info = user.ext_info;
  const isAvatarPending = ProfilePrivilegeHelper.hasPendingAvatar(user);
  return (
    <Card className={styles.card}>
      <div className={styles.top}>
        <button type="button" className={styles.face} aria-label="编辑资料" onClick={go('/profile')}>
          <OwnAvatar user={user} className={styles.avatar} />
          {isAvatarPending && (
            <span className={styles.review}>
              <ReviewBadge />
            </span>
          )}
        </button>
        <div className={styles.words}>
          <h1>
            <span data-testid="profile_name">{ProfilePrivilegeHelper.displayUsername(user)}</span>
            {ProfilePrivilegeHelper.hasPendingUsername(user) && <ReviewBadge />}
          </h1>
          {!ServerConfig.verifyingMode && <Membership user={isKnown ? user : undefined} />}
        </div>
        <button type="button" className={styles.home} onClick={isKnown ? go('/user', { user }) : undefined}>
          主页
          <Icon of={ChevronRight} size={14} />
        </button>
      </div>
      <div className={styles.sums}>
        <Sum
          label="发布"
          value={info.long_video_count + info.short_video_count}
          onPress={go('/my/works', { type: 'longvideo' })}
        />
        <Sum
          label="获赞"
          value={FormatUtils.formatNum(info.like_count)}
          onPress={isKnown ? () => LikeDialog.show(user) : undefined}
        />
        <Sum label="粉丝" value={FormatUtils.formatNum(info.fans)} onPress={go('/user/fans')} />
        <Sum label="关注" value={FormatUtils.formatNum(info.follow)} onPress={go('/user/follow')} />
      </div>
    </Card>
  );
}

/**
 * Three cases: a running membership shows its level and last day, a known user without one shows a
 * reason, and an unknown user gets just the button.
 */
function Membership({ user }: { user: User | undefined }) {
  // The level is called after its plan.
  useWatched(CatalogCache, ({ pricePlans }) => pricePlans);
  const now = phone.now();
  // Both times are in milliseconds. With 999 ms left the membership no longer counts as running;
  // with 1000 it does.
  const isRunning = user !== undefined && user.vip_time - now >= 1000;
  // A level other than 0 whose time has run out means it has expired; level 0 means there was none
  // to expire.
  const expired = user?.vip_level ? '您的VIP已过期' : '您尚未开通VIP';
  return (
    <div className={styles.vip}>
      {isRunning ? (
        <p className={styles.gold}>
          <Icon of={BadgeCheck} size={14} />
          <Words>{UserSessionService.vipLevel(user.vip_level)}</Words>
          <span>{FormatUtils.formatDay(user.vip_time)}到期</span>
        </p>
      ) : (
        user && <p className={styles.none}>{expired}</p>
      )}
      <Button size="small" className={styles.buy} onClick={go('/my/vip')}>
        {user && now < user.vip_time ? '立即续费' : '开通VIP'}
      </Button>
    </div>
  );
}

/**
 * The stylesheet receives the number of characters, 4 for "1024", and can size the figure by it.
 * Without a handler the button stays but does nothing.
 */
const Sum = ({ label, value, onPress }: { label: string; value: string | number; onPress?: () => void }) => (
  <button type="button" onClick={onPress}>
    <b style={{ '--length': String(value).length } as CSSProperties}>{value}</b>
    {label}
  </button>
);
