import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { AccountService } from './account_service';

/**
 * Whether the person goes on to another account. One that came here by its card and has no phone number can't be
 * entered again afterwards, and neither can its money: they are told first.
 */
export async function mayLeaveAccount(): Promise<boolean> {
  const { isLogin, currentUser } = BlocObj.user;
  if (!isLogin || !currentUser || currentUser.phone !== '' || !(await AccountService.hasOtherAccount())) return true;
  return KxDialog.ask({
    title: '当前账号未绑定手机号',
    text: '切换后本机无法再登录当前账号，余额和已购内容也会留在其中。请先绑定手机号，或保存它的身份卡。',
    yes: '仍要切换',
  });
}
