/*
 * Signs in the account of this device and carries the answer into the state of the client.
 * signInDevice makes sure of a guid, asks the service and drops the answer if the account has
 * changed meanwhile; on success enter stores a scanned account, informs the user bloc and
 * refreshes what depends on the user. The restore mode and the signature in the local data decide
 * what is asked.
 */
import type { ApiAnswer } from '@/domain/api_answer';
import { readPerson, type User } from '@/domain/models/user';
import { anyText } from '@/domain/parse';
import { CryptAvatarCacheManager } from '../foundation/picture_loader';
import { avatarAddress } from '../foundation/picture_source';
import { SessionStore, sameAccount } from '../globals/session_store';
import { askTwice } from '../network/ask_twice';
import { signedOutCodes } from '../network/request_protocol';
import { BlocObj } from '../state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '../state/user_bloc';
import { appLog } from '../utils/log_service';
import { type Account, UserAPI } from './api/api_user';
import { CredentialManager } from './credential_manager';
import { DeviceService } from './device/device_service';
import { StorageService } from './storage_service';
import { UnreadCountService } from './unread_count_service';

type Answer = ApiAnswer<Account>;

/**
 * A user that can't be read counts as nobody, so a success without one doesn't pass the test in
 * ask.
 */
const namesSomebody = (data: Answer['data']): boolean => {
  try {
    return readPerson(data?.user).id > 0;
  } catch {
    return false;
  }
};

const ask = (device: Parameters<typeof UserAPI.getInfo>[0]) =>
  askTwice(
    () => UserAPI.getInfo({ ...device, signsIn: true }),
    ({ code, data }) => (code === 1 && namesSomebody(data)) || signedOutCodes.has(code),
  );

/**
 * Signs the device's own account in, and answers the code with which the service took it or refused it. Fails where
 * the answer can't be read.
 */
export async function signInDevice(): Promise<number> {
  if (SessionStore.localData.user_guid === '')
    await StorageService.changeLocalData({ user_guid: await DeviceService.generateCrcMd5() });

  // Taken before the requests and asked after them, so that a late answer can't replace an account
  // entered in between.
  const isCurrent = sameAccount();
  const scanned = SessionStore.localData.login_restore_mode === 'scan';
  // A signature of blanks counts as none, and outside scan mode it isn't sent at all.
  const signature = scanned ? SessionStore.localData.qr_login_signature.trim() : '';
  let answer = await ask({ newlogin: scanned, qrLoginSignature: signature });
  // Scan mode without a signature falls back to a plain sign-in. With a signature the refusal
  // stands and its code goes to the caller.
  if (scanned && answer.code !== 1 && signature === '') answer = await ask({});
  // Somebody has signed in by hand meanwhile.
  if (!isCurrent()) return 1;

  const { code, data, error = '' } = answer;
  const isSpent = code === -6 || error.includes('身份卡二维码已失效');
  // Without the spent signature, the next sign-in in scan mode can reach the plain request above.
  if (signature !== '' && isSpent) await StorageService.changeLocalData({ qr_login_signature: '' });
  if (code === 1) await enter(data, signature !== '');
  return code;
}

async function enter(data: Answer['data'], isScanned: boolean): Promise<void> {
  const user = { ...readPerson(data?.user), token: anyText(data?.token) };
  // Awaited before the events, so the scanned guid is in the local data when the state reports the
  // sign-in.
  if (isScanned) await keepScannedAccount(user);
  BlocObj.user.add(new UpdateUser(user));
  BlocObj.user.add(new UpdateUserLoginState(true));
  void UnreadCountService.updateUnReadMessageCount().catch(() => {});
  forgetAvatar(user);
}

/** The account of the identity card is this device's account from now on. */
async function keepScannedAccount({ guid, token }: User): Promise<void> {
  // An answer without a guid keeps the one already stored.
  await StorageService.changeLocalData({ user_guid: guid || SessionStore.localData.user_guid });
  try {
    const { user_guid } = SessionStore.localData;
    // Saving an empty text would remove the stored credential, hence the checks here and for the
    // token.
    if (user_guid !== '') await CredentialManager.saveUserGuid(user_guid);
    if (token !== '') await CredentialManager.saveUserToken(token);
  } catch (error) {
    // The sign-in goes on without the saved credentials.
    appLog(`[ScanRestore] persist credentials failed: ${error}`);
  }
}

/** A changed avatar has the same address as the one before. */
function forgetAvatar({ id }: User): void {
  void CryptAvatarCacheManager.removeFile(avatarAddress(id)).catch(() => {});
}
