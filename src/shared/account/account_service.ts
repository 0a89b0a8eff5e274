import { reasonOf } from '@/core/errors/reason_of';
import { builtInAvatars } from '@/core/foundation/built_in_avatars';
import { SessionStore } from '@/core/globals/session_store';
import { signedOutCodes } from '@/core/network/request_protocol';
import { type Account, UserAPI } from '@/core/services/api/api_user';
import { CredentialManager } from '@/core/services/credential_manager';
import { DeviceService } from '@/core/services/device/device_service';
import { StorageService } from '@/core/services/storage_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { ClearUnread } from '@/core/state/global_bloc';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { exchangePersonalRecords } from '@/core/storage/personal_records';
import { Guid } from '@/core/utils/guid';
import { appLog } from '@/core/utils/log_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { readPerson, type User } from '@/domain/models/user';
import { anyText } from '@/domain/parse';
import { AdService } from '../advertising/ad_service';

/** Which account this device acts as. What belongs to the device itself is the same for all of them. */
export const AccountService = {
  /**
   * Goes on as the account of a successful answer. Fails without having changed anything when the answer names none,
   * and in people's words when the phone can't keep it. `guid` is the account that was asked for, where the answer does
   * not repeat it; the signature is that of a scanned identity card.
   */
  async enter({ data }: ApiAnswer<Account>, { guid = '', qrLoginSignature = '' } = {}): Promise<User> {
    const user = { ...readPerson(data?.user), token: anyText(data?.token) };
    const user_guid = user.guid || guid || SessionStore.localData.user_guid;
    const isOther = user_guid !== SessionStore.localData.user_guid;
    const login_restore_mode = qrLoginSignature === '' ? '' : 'scan';
    const change = { user_guid, login_restore_mode, qr_login_signature: qrLoginSignature };
    await exchangePersonalRecords(user_guid, () => StorageService.changeLocalData(change)).catch((error: unknown) => {
      appLog(`[Session] ${error}`);
      throw new Error('手机存储空间不足，请清理后重试');
    });
    if (isOther) BlocObj.global.add(new ClearUnread());
    const saved = [CredentialManager.saveUserGuid(user_guid), CredentialManager.saveUserToken(user.token)];
    await Promise.all(saved).catch((error: unknown) => appLog(`[Session] persist credentials failed: ${error}`));
    BlocObj.user.add(new UpdateUser(user));
    BlocObj.user.add(new UpdateUserLoginState(true));
    void UserSessionService.updateUserPermission().catch(() => {});
    void UnreadCountService.updateUnReadMessageCount().catch(() => {});
    // The home shell may open next, with what is advertised to this account.
    await AdService.loadAdList();
    return user;
  },

  /** True while somebody else's account is in use here. */
  hasOtherAccount: async (): Promise<boolean> => (await ownGuid()) !== SessionStore.localData.user_guid,

  /**
   * Goes back to the account of this device, or begins a new one when that has moved to another device.
   * Answers why it could not.
   */
  async enterDeviceAccount(): Promise<string | undefined> {
    let guid = await ownGuid();
    let answer = await UserAPI.getInfo({ userGuid: guid });
    const isNew = signedOutCodes.has(answer.code);
    if (isNew) {
      guid = await DeviceService.generateCrcMd5(Guid.newGuid().toString());
      answer = await UserAPI.getInfo({ userGuid: guid });
    }
    if (answer.code !== 1) return answer.error || '网络异常，请稍后重试';
    if (isNew) {
      await CredentialManager.saveDeviceGuid(guid);
      await StorageService.changeLocalData({ system_avatar_index: Math.floor(Math.random() * builtInAvatars) });
    }
    return this.enter(answer, { guid }).then(
      () => undefined,
      (error: unknown) => reasonOf(error, '请稍后重试'),
    );
  },
};

/** The account that this device began with, or the one that took its place. */
const ownGuid = async (): Promise<string> =>
  (await CredentialManager.readDeviceGuid()) || (await DeviceService.generateCrcMd5());
