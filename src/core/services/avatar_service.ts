import type { ApiAnswer } from '@/domain/api_answer';
import { phone } from '@/platform/phone';
import { BlocObj } from '../state/bloc_obj';
import { toBase64 } from '../utils/base64';
import { post } from './api_request';
import { UserAPI } from './api_user';

const builtInAvatars = 12;
const refusal: ApiAnswer = { code: 0, error: '需要有效的4级会员才能上传头像' };

const mayChange = (): boolean => {
  const user = BlocObj.user.currentUser;
  return user !== undefined && user.vip_level >= 4 && user.vip_time > phone.now();
};

/** Changes the picture of the signed-in person. */
export const AvatarService = {
  /** Takes a picture of the phone. */
  updateAvatar: async (file: string): Promise<ApiAnswer> => (mayChange() ? UserAPI.updateAvatar(file) : refusal),

  /** Takes the number of a picture that comes with the client. */
  async uploadSystemAvatar(index: number): Promise<ApiAnswer> {
    if (!mayChange()) return refusal;
    if (!Number.isInteger(index) || index < 0 || index >= builtInAvatars)
      throw new RangeError(`There is no avatar ${index}`);
    const picture = await fetch(`/images/avatar/${index}.jpg`);
    if (!picture.ok) throw new Error(`The avatar answers ${picture.status}`);
    const avatar_base64 = toBase64(new Uint8Array(await picture.arrayBuffer()));
    return post('/user/update_avatar', { avatar_base64 });
  },
};
