import { LocalData } from '@/domain/models/local_data';
import { UserPermission } from '@/domain/models/user';

/** What the device remembers and what its person may do. Both records are replaced as a whole. */
export const SessionStore = {
  localData: LocalData.empty,
  userPermission: UserPermission.empty,
};
