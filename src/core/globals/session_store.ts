import { LocalData } from '@/domain/models/local_data';
import { UserPermission } from '@/domain/models/user';
import { watched } from '../state/watched';

/** What the device remembers and what its person may do. Both records are replaced as a whole, and can be watched. */
export const SessionStore = watched({
  localData: LocalData.empty,
  userPermission: UserPermission.empty,
});

/** Answers whether the account is still the one of this moment: a visitor may sign in meanwhile. */
export function sameAccount(): () => boolean {
  const { user_guid } = SessionStore.localData;
  return () => SessionStore.localData.user_guid === user_guid;
}
