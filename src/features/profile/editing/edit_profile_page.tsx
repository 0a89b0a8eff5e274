/*
 * Shows the person's own avatar, name and id, and leads to the places where the first two are
 * changed. The user comes from the store, so a submitted change that updates the store appears
 * here without a reload. Badges mark what is pending, and both ways into editing pass through
 * mayChange first.
 */
import { Camera, IdCard, UserRound } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { OwnAvatar } from '@/shared/people/own_avatar';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { ReviewBadge } from '../review_badge';
import { useDrafts } from '../use_drafts';
import { mayChange } from './avatar_controller';
import { showAvatarSheet } from './avatar_sheets';
import styles from './edit_profile_page.module.css';

/** Name and avatar, and what of them waits for a review. */
export function ProfilePage() {
  // May be undefined; then no badge appears, the name stays blank and the id shows as dashes.
  const user = useStore(BlocObj.user, (state) => state.user);
  useDrafts(user);
  // A pending avatar changes the label and adds a badge but does not disable the button. The sheet
  // still opens, and the refusal comes when a new picture is about to be sent.
  const isAvatarPending = user !== undefined && ProfilePrivilegeHelper.hasPendingAvatar(user);
  const isNamePending = user !== undefined && ProfilePrivilegeHelper.hasPendingUsername(user);
  return (
    <Scaffold account title="编辑资料">
      <div className={styles.content}>
        <Card>
          <button
            type="button"
            className={styles.picture}
            onClick={() => {
              // No else branch is needed, because mayChange itself opens the dialog that explains
              // the refusal.
              if (mayChange()) showAvatarSheet();
            }}
          >
            <span className={styles.face}>
              <OwnAvatar user={user} className={styles.avatar} />
              <i>
                <Icon of={Camera} size={16} />
              </i>
            </span>
            {isAvatarPending && <ReviewBadge />}
            {isAvatarPending ? '头像审核中' : '点击更换头像'}
          </button>
        </Card>
        <Card>
          <Row
            icon={UserRound}
            hue="#2e86e6"
            title="用户名"
            value={
              <>
                <span className={styles.name}>{user && ProfilePrivilegeHelper.displayUsername(user)}</span>
                {isNamePending && <ReviewBadge />}
              </>
            }
            onPress={() => {
              // The same check guards the name, so the page for it is not opened for somebody who
              // may not change it.
              if (mayChange()) void navigator.push('/profile/username');
            }}
          />
          <Row icon={IdCard} hue="#9160e0" title="用户ID" value={user?.id ?? '--'} />
        </Card>
        <p className={styles.note}>头像和用户名将展示在您的个人主页和评论区</p>
      </div>
    </Scaffold>
  );
}
