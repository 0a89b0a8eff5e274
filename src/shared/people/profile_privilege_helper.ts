import { fallbackSystemAvatarIndex, isBuiltInAvatar, systemAvatarAsset } from '@/core/foundation/built_in_avatars';
import { avatarAddress } from '@/core/foundation/picture_source';
import { SessionStore } from '@/core/globals/session_store';
import { AvatarService } from '@/core/services/avatar_service';
import { isHighestLevelMember } from '@/core/state/user_bloc';
import { LocalStorage } from '@/core/storage/local_storage';
import type { User } from '@/domain/models/user';
import { isObject, type JsonObject } from '@/domain/parse';
import { showPrivilegeDialog } from './privilege_dialog';

/**
 * What a person has sent in and the service still reviews, and the built-in avatar they chose, by their id.
 * Views read these while they draw; the preference store holds the same for the next start.
 */
const drafts = {
  username: new Map<number, string>(),
  avatar: new Map<number, string>(),
  remoteAvatar: new Map<number, string>(),
  selectedSystemAvatar: new Map<number, number>(),
};

const keys = {
  username: (id: number) => `profile_pending_username_${id}`,
  avatar: (id: number) => `profile_pending_avatar_${id}`,
  remoteAvatar: (id: number) => `profile_pending_remote_avatar_${id}`,
  selectedSystemAvatar: (id: number) => `profile_selected_system_avatar_${id}`,
};

async function forget(id: number, ...names: (keyof typeof drafts)[]): Promise<void> {
  for (const name of names) drafts[name].delete(id);
  for (const name of names) await LocalStorage.remove(keys[name](id));
}

/** Who may change name and avatar, what of them waits for a review, and which avatar is shown. */
export const ProfilePrivilegeHelper = {
  isHighestLevelMember,

  /** Resolves when the dialog has closed. */
  showPrivilegeDialog,

  // ---------- Name ----------

  /** Answers the record with the name under review. */
  markUsernamePending(user: User, name: string): User {
    drafts.username.set(user.id, name);
    return { ...user, pending_username: name, username_audit_status: 'pending' };
  },

  savePendingUsername: async (id: number, name: string): Promise<void> => {
    await LocalStorage.save(keys.username(id), name);
  },

  pendingUsernameSync: (id: number): string => drafts.username.get(id) ?? '',

  displayUsername(user: User): string {
    if (user.username_audit_status !== 'pending') return user.username;
    return user.pending_username || this.pendingUsernameSync(user.id) || user.username;
  },

  hasPendingUsername(user: User): boolean {
    const isPending = user.username_audit_status === 'pending';
    return isPending && (user.pending_username !== '' || this.pendingUsernameSync(user.id) !== '');
  },

  // ---------- Avatar ----------

  /** Answers the record with the avatar under review; a file of this phone never becomes its address. */
  markAvatarPending(user: User, avatar: string): User {
    const isLocal = /^(\/|file:)/.test(avatar);
    if (!isLocal) drafts.remoteAvatar.set(user.id, avatar);
    if (avatar !== '') drafts.avatar.set(user.id, avatar);
    return { ...user, avatar_audit_status: 'pending', ...(!isLocal && { pending_avatar: avatar }) };
  },

  savePendingAvatar: async (id: number, avatar: string): Promise<void> => {
    await LocalStorage.save(keys.avatar(id), avatar);
  },

  async savePendingRemoteAvatar(id: number, address: string): Promise<void> {
    if (address === '') return;
    drafts.remoteAvatar.set(id, address);
    await LocalStorage.save(keys.remoteAvatar(id), address);
  },

  /** Answers the record without an avatar under review. */
  async clearPendingAvatar(user: User): Promise<User> {
    await forget(user.id, 'avatar', 'remoteAvatar');
    return { ...user, pending_avatar: '', avatar_audit_status: 'none' };
  },

  pendingAvatarSync: (id: number): string => drafts.avatar.get(id) ?? '',
  pendingRemoteAvatarSync: (id: number): string => drafts.remoteAvatar.get(id) ?? '',

  pendingRemoteAvatarPreviewSync(user: User): string {
    if (user.avatar_audit_status !== 'pending') return '';
    return user.pending_avatar || this.pendingRemoteAvatarSync(user.id);
  },

  hasPendingAvatar(user: User): boolean {
    const isPending = user.avatar_audit_status === 'pending';
    return isPending && (user.pending_avatar !== '' || this.pendingAvatarSync(user.id) !== '');
  },

  // ---------- Built-in avatars ----------

  async saveSelectedSystemAvatar(id: number, index: number): Promise<void> {
    const chosen = isBuiltInAvatar(index) ? index : 0;
    drafts.selectedSystemAvatar.set(id, chosen);
    await LocalStorage.save(keys.selectedSystemAvatar(id), String(chosen));
  },

  clearSelectedSystemAvatar: (id: number): Promise<void> => forget(id, 'selectedSystemAvatar'),

  selectedSystemAvatarIndexSync: (id: number): number | undefined => drafts.selectedSystemAvatar.get(id),

  localSystemAvatarIndexSync(): number | undefined {
    const index = SessionStore.localData.system_avatar_index;
    return isBuiltInAvatar(index) ? index : undefined;
  },

  systemAvatarIndexForUser(user: User | undefined): number | undefined {
    const chosen = user && this.selectedSystemAvatarIndexSync(user.id);
    if (chosen !== undefined) return chosen;
    return user && isBuiltInAvatar(user.system_avatar_index)
      ? user.system_avatar_index
      : this.localSystemAvatarIndexSync();
  },

  systemAvatarAsset,
  fallbackSystemAvatarIndex,

  /** `bustLocalCache` makes an avatar that was changed on this device load again. */
  avatarUrlForUserId(id: number, { bustLocalCache = false } = {}): string {
    const changed = SessionStore.localData.avatar_update;
    const address = avatarAddress(id);
    return bustLocalCache && changed > 0 ? `${address}?${changed}` : address;
  },

  // ---------- With the service's word ----------

  /** Brings the stored drafts back into memory and drops those whose review has ended. */
  async warmPendingDraft(user: User): Promise<void> {
    const { id } = user;
    const username = await LocalStorage.get(keys.username(id));
    const avatar = await LocalStorage.get(keys.avatar(id));
    const remoteAvatar = await LocalStorage.get(keys.remoteAvatar(id));
    const selected = await LocalStorage.get(keys.selectedSystemAvatar(id));
    drafts.username.set(id, username ?? '');
    drafts.avatar.set(id, avatar ?? '');
    drafts.remoteAvatar.set(id, remoteAvatar ?? '');
    if (selected !== null && /^\d+$/.test(selected) && isBuiltInAvatar(Number(selected)))
      drafts.selectedSystemAvatar.set(id, Number(selected));
    await this.reconcileUserAuditState(user);
  },

  async reconcileUserAuditState(user: User): Promise<void> {
    const { id, username, username_audit_status: name, avatar_audit_status: avatar } = user;
    if (name !== 'pending' || this.pendingUsernameSync(id) === username) await forget(id, 'username');
    if (avatar === 'pending') return;
    const wasPending = this.pendingAvatarSync(id) !== '' || this.pendingRemoteAvatarSync(id) !== '';
    await forget(id, 'avatar', 'remoteAvatar');
    if (wasPending) await AvatarService.renew(id);
  },

  /** The user's data in the answer to an upload of an avatar or a change of name. */
  responseUserMap({ data }: { data?: unknown }): JsonObject | undefined {
    if (!isObject(data)) return undefined;
    return isObject(data.user) ? data.user : data;
  },
};
