import { LocalData } from '@/domain/models/local_data';
import { UserPermission } from '@/domain/models/user';
import { watched } from '../state/watched';

/** What the device remembers and what its person may do. Both records are replaced as a whole, and can be watched. */
export const SessionStore = watched({
  localData: LocalData.empty,
  userPermission: UserPermission.empty,
});
