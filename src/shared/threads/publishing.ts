import { SessionStore } from '@/core/globals/session_store';
import type { Errand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/kit/dialogs/kx_dialog';

/** Members of this level are not asked for a higher one. */
const highestOffer = 3;

/** Opens a new post for whoever may write one today. */
export async function writeThread(errand: Errand): Promise<void> {
  if (!UserSessionService.checkLogin(() => void writeThread(errand))) return;
  if (await mayPostToday(errand)) void navigator.push('/thread_edit');
}

/** Asks the service what is left of today; whoever may not post is told why. */
export async function mayPostToday(errand: Errand): Promise<boolean> {
  const isUpToDate = await errand.ask(() => UserSessionService.updateUserPermission());
  if (isUpToDate === undefined) return false;
  const { can_post, is_loaded } = SessionStore.userPermission;
  if (can_post !== 0) return true;
  const level = BlocObj.user.currentUser?.vip_level ?? 0;
  if (!isUpToDate && !is_loaded) KxDialog.alert('发布权限同步失败，请稍后重试');
  else if (level >= highestOffer) KxDialog.alert('今日发布次数已用完，请明日再来');
  else
    void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
      text: '需要更高等级VIP才能发布动态',
      yes: '去开通',
    });
  return false;
}
