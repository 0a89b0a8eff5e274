/*
 * Picks which picture of the signed-in person to show and prepares a substitute for when it fails
 * to load. The candidates are built from the last resort upwards, each serving as the error view
 * of a better one.
 */
import { BlocObj } from '@/core/state/bloc_obj';
import type { User } from '@/domain/models/user';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import styles from './own_avatar.module.css';
import { ProfilePrivilegeHelper } from './profile_privilege_helper';

const BuiltIn = ({ index }: { index: number }) => (
  <img
    className={styles.picture}
    src={`/${ProfilePrivilegeHelper.systemAvatarAsset(index)}`}
    alt=""
    decoding="async"
    draggable={false}
  />
);

/** The signed-in person's picture: the one under review first, then the approved one, then a built-in one. */
export function OwnAvatar({ user, className = '' }: { user: User | undefined; className?: string }) {
  // Without a user the id of the session is taken, so a built-in picture can be shown before the
  // profile is there.
  const fallback = (
    <BuiltIn index={ProfilePrivilegeHelper.fallbackSystemAvatarIndex(user?.id ?? BlocObj.user.userId)} />
  );
  // Compared with undefined because 0 is a valid index.
  const chosenIndex = ProfilePrivilegeHelper.systemAvatarIndexForUser(user);
  const chosen = chosenIndex === undefined ? fallback : <BuiltIn index={chosenIndex} />;
  const approved = user?.approved_avatar ? (
    <KxCachedImage eager key="approved" cache="avatar" path={user.approved_avatar} fadeIn={200} errorView={chosen} />
  ) : (
    chosen
  );
  const picture = () => {
    // Drafts count only while the review is pending; with any other status, a leftover draft is
    // not shown.
    if (user?.avatar_audit_status !== 'pending') return approved;
    const remote = ProfilePrivilegeHelper.pendingRemoteAvatarPreviewSync(user);
    if (remote !== '')
      return <KxCachedImage eager key={remote} cache="avatar" path={remote} fadeIn={100} errorView={fallback} />;
    // Reached only without a remote preview. If the local file can't be shown, the approved
    // picture takes its place.
    const local = ProfilePrivilegeHelper.pendingAvatarSync(user.id);
    return local === '' ? approved : <KxCachedImage eager key={local} path={local} errorView={approved} />;
  };
  return <span className={`${styles.avatar} ${className}`}>{picture()}</span>;
}
