import { useEffect, useState } from 'react';
import type { User } from '@/domain/models/user';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';

/** Draws again once it is known what of this person still waits for a review. */
export function useDrafts(user: User | undefined): void {
  const [, draw] = useState(0);
  const review = user && `${user.id} ${user.username_audit_status} ${user.avatar_audit_status}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: read anew when a review has ended.
  useEffect(() => {
    if (!user) return;
    let isHere = true;
    const show = () => {
      if (isHere) draw(performance.now());
    };
    ProfilePrivilegeHelper.warmPendingDraft(user).then(show, () => {});
    return () => {
      isHere = false;
    };
  }, [review]);
}
