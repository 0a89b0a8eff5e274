/*
 * Replaces the picture of the signed-in person, either with a file of the phone or with one of the
 * built-in pictures. Both ways ask for the membership first and return the same refusal as an
 * ordinary answer instead of throwing. Making views load the new picture is a separate step,
 * `renew`, which `uploadSystemAvatar` does not call.
 */
import type { ApiAnswer } from '@/domain/api_answer';
import { phone } from '@/platform/phone';
import { isBuiltInAvatar } from '../foundation/built_in_avatars';
import { Application } from '../foundation/event_bus';
import { UpdateAvatarEvent } from '../foundation/events';
import { CryptAvatarCacheManager, PictureLoader } from '../foundation/picture_loader';
import { avatarAddress } from '../foundation/picture_source';
import { SessionStore } from '../globals/session_store';
import { BlocObj } from '../state/bloc_obj';
import { isHighestLevelMember } from '../state/user_bloc';
import { toBase64 } from '../utils/base64';
import { appLog } from '../utils/log_service';
import { write } from './api/api_request';
import { UserAPI } from './api/api_user';
import { StorageService } from './storage_service';

const refusal: ApiAnswer = { code: 0, error: '需要有效的4级会员才能上传头像' };

const mayChange = (): boolean => isHighestLevelMember(BlocObj.user.currentUser);

/** Changes the picture of the signed-in person. */
export const AvatarService = {
  /** The person's picture has the same address as the one before: every view of it loads again. */
  async renew(id: number): Promise<void> {
    const address = avatarAddress(id);
    // Read before the new time is stored: the cached file to remove carries the old one, such as
    // `address?100`.
    const { avatar_update } = SessionStore.localData;
    PictureLoader.forget(address);
    // A failed removal is only logged, so the new time and the event still follow.
    await Promise.all([address, `${address}?${avatar_update}`].map(CryptAvatarCacheManager.removeFile)).catch(
      (error: unknown) => appLog(`清除头像缓存失败: ${error}`),
    );
    // Awaited before the event, so that its listeners find the new time.
    await StorageService.changeLocalData({ avatar_update: phone.now() });
    Application.eventBus.fire(new UpdateAvatarEvent());
  },

  /** Takes a picture of the phone. */
  updateAvatar: async (file: string): Promise<ApiAnswer> => (mayChange() ? UserAPI.updateAvatar(file) : refusal),

  /** Takes the number of a picture that comes with the client. */
  async uploadSystemAvatar(index: number): Promise<ApiAnswer> {
    if (!mayChange()) return refusal;
    if (!isBuiltInAvatar(index)) throw new RangeError(`There is no avatar ${index}`);
    const picture = await fetch(`/images/avatar/${index}.jpg`);
    // `fetch` does not reject on a status such as 404; without this check the error page would be
    // uploaded as the picture.
    if (!picture.ok) throw new Error(`The avatar answers ${picture.status}`);
    const avatar_base64 = toBase64(new Uint8Array(await picture.arrayBuffer()));
    return write('/user/update_avatar', { avatar_base64 });
  },
};
