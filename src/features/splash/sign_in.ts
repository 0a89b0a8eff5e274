import { CryptAvatarCacheManager } from '@/core/foundation/picture_loader';
import { avatarAddress } from '@/core/foundation/picture_source';
import { SessionStore } from '@/core/globals/session_store';
import { signedOutCodes } from '@/core/network/request_protocol';
import { UserAPI } from '@/core/services/api/api_user';
import { CredentialManager } from '@/core/services/credential_manager';
import { DeviceService } from '@/core/services/device/device_service';
import { StorageService } from '@/core/services/storage_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { readPerson, UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { appLog } from '@/core/utils/log_service';
import type { User } from '@/domain/models/user';
import { anyText } from '@/domain/parse';

/**
 * Signs the device's own account in. False when the service has signed it out: then a dialog says so, and
 * `restart` runs when the person has confirmed it. Any other failure lets the client start without an account.
 */
export async function signIn(restart: () => void): Promise<boolean> {
  try {
    if (SessionStore.localData.user_guid === '')
      await StorageService.changeLocalData({ user_guid: await DeviceService.generateCrcMd5() });

    const scanned = SessionStore.localData.login_restore_mode === 'scan';
    const signature = scanned ? SessionStore.localData.qr_login_signature.trim() : '';
    let answer = await UserAPI.getInfo({ newlogin: scanned, qrLoginSignature: signature, signsIn: true });
    if (scanned && answer.code !== 1 && signature === '') answer = await UserAPI.getInfo({ signsIn: true });

    const { code, data, error = '' } = answer;
    const isSpent = code === -6 || error.includes('身份卡二维码已失效');
    if (signature !== '' && isSpent) await StorageService.changeLocalData({ qr_login_signature: '' });
    if (signedOutCodes.has(code)) {
      UserSessionService.loginOut(code, { successCallBack: restart });
      return false;
    }
    if (code !== 1) return true;

    const user = { ...readPerson(data?.user), token: anyText(data?.token) };
    if (signature !== '') await keepScannedAccount(user);
    BlocObj.user.add(new UpdateUser(user));
    BlocObj.user.add(new UpdateUserLoginState(true));
    void UnreadCountService.updateUnReadMessageCount().catch(() => {});
    forgetAvatar(user);
  } catch (error) {
    appLog(`[启动优化] 用户信息加载异常: ${error}`);
  }
  return true;
}

/** The account of the identity card is this device's account from now on. */
async function keepScannedAccount({ guid, token }: User): Promise<void> {
  await StorageService.changeLocalData({ user_guid: guid || SessionStore.localData.user_guid });
  try {
    const { user_guid } = SessionStore.localData;
    if (user_guid !== '') await CredentialManager.saveUserGuid(user_guid);
    if (token !== '') await CredentialManager.saveUserToken(token);
  } catch (error) {
    appLog(`[ScanRestore] persist credentials failed: ${error}`);
  }
}

/** A changed avatar has the same address as the one before. */
function forgetAvatar({ id }: User): void {
  void CryptAvatarCacheManager.removeFile(avatarAddress(id)).catch(() => {});
}
