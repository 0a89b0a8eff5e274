import { reasonOf } from '@/core/errors/reason_of';
import { SessionStore } from '@/core/globals/session_store';
import { signedOutCodes } from '@/core/network/request_protocol';
import { type Account, UserAPI } from '@/core/services/api/api_user';
import { CredentialManager } from '@/core/services/credential_manager';
import { DeviceService } from '@/core/services/device/device_service';
import { StorageService } from '@/core/services/storage_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { exchangePersonalRecords } from '@/core/storage/personal_records';
import { Guid } from '@/core/utils/guid';
import { appLog } from '@/core/utils/log_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { readPerson, User } from '@/domain/models/user';
import { anyText } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { AdService } from '../advertising/ad_service';

/** Which account this device acts as. What belongs to the device itself is the same for all of them. */
export const AccountService = {
  /**
   * Goes on as the account of a successful answer, and says the words. Another person than the one whom this page has
   * served begins with the client started anew: nothing that was begun here reaches them, and nothing after this call
   * runs. A visitor, and whoever signs in again, stay where they are.
   *
   * Fails without having changed anything when the answer names nobody, and in people's words when the phone can't keep
   * the account. `guid` is the account that was asked for, where the answer does not repeat it; the signature is that
   * of a scanned identity card.
   */
  async enter({ data }: ApiAnswer<Account>, words: string, { guid = '', qrLoginSignature = '' } = {}): Promise<User> {
    const user = { ...readPerson(data?.user), token: anyText(data?.token) };
    const { lastId } = BlocObj.user.state;
    const isSomebodyElse = lastId !== 0 && lastId !== user.id;
    const user_guid = user.guid || guid || SessionStore.localData.user_guid;
    const login_restore_mode = qrLoginSignature === '' ? '' : 'scan';
    const session = { user_guid, login_restore_mode, qr_login_signature: qrLoginSignature };
    // A face that an earlier version has chosen for one account is not for everybody here.
    const account = { ...session, system_avatar_index: -1 };
    const save = () => (isSomebodyElse ? StorageService.leaveTo(account) : StorageService.changeLocalData(account));
    await exchangePersonalRecords(user_guid, save).catch((error: unknown) => {
      appLog(`[Session] ${error}`);
      throw new Error('手机存储空间不足，请清理后重试');
    });
    const saved = [CredentialManager.saveUserGuid(user_guid), CredentialManager.saveUserToken(user.token)];
    await Promise.all(saved).catch((error: unknown) => appLog(`[Session] persist credentials failed: ${error}`));
    if (isSomebodyElse) {
      await phone.restart({ words, user: { ...User.toJson(user), guid: '', token: '' } });
      return user;
    }
    ToastService.success(words);
    BlocObj.user.add(new UpdateUser(user));
    BlocObj.user.add(new UpdateUserLoginState(true));
    void UserSessionService.updateUserPermission().catch(() => {});
    void UnreadCountService.updateUnReadMessageCount().catch(() => {});
    void AdService.loadAdList().catch(() => {});
    return user;
  },

  /** True while somebody else's account is in use here. */
  hasOtherAccount: async (): Promise<boolean> => (await ownGuid()) !== SessionStore.localData.user_guid,

  /**
   * Goes back to the account of this device, or begins a new one when that has moved to another device and the person
   * wants it. Answers why it could not; an empty text says that they would rather not.
   */
  async enterDeviceAccount(): Promise<string | undefined> {
    let guid = await ownGuid();
    let answer = await UserAPI.getInfo({ userGuid: guid });
    const isNew = signedOutCodes.has(answer.code);
    if (isNew) {
      if (!(await wantsNewAccount(answer.code))) return '';
      guid = await DeviceService.generateCrcMd5(Guid.newGuid().toString());
      answer = await UserAPI.getInfo({ userGuid: guid });
    }
    if (answer.code !== 1) return answer.error || '网络异常，请稍后重试';
    if (isNew) await CredentialManager.saveDeviceGuid(guid);
    return this.enter(answer, '已切换到本机账号', { guid }).then(
      () => undefined,
      (error: unknown) => reasonOf(error, '请稍后重试'),
    );
  },
};

/** Nobody finds themselves in an empty account without a word. */
const wantsNewAccount = (code: number): Promise<boolean> =>
  KxDialog.ask({
    title: code === -7 ? '本机账号已封禁' : '本机账号已在其他设备登录',
    text: '继续会新建一个空账号，余额和已购内容留在原账号中。要用回原账号，请选择手机号登录。',
    yes: '新建账号',
  });

/** The account that this device began with, or the one that took its place. */
const ownGuid = async (): Promise<string> =>
  (await CredentialManager.readDeviceGuid()) || (await DeviceService.generateCrcMd5());
