import { SessionStore } from '@/core/globals/session_store';
import type { Errand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/kit/dialogs/kx_dialog';

/** From this level on a member writes posts, and as many a day as the service allows. */
const publishingLevel = 3;

const offerPublishing = (): void =>
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
    text: '需要更高等级VIP才能发布动态',
    yes: '去开通',
  });

/** Opens a new post for whoever is a member of that level; others are shown the way to it. */
export function writeThread(): void {
  if (!UserSessionService.checkLogin(writeThread)) return;
  const { isVip, currentUser } = BlocObj.user;
  if (isVip && currentUser!.vip_level >= publishingLevel) void navigator.push('/thread_edit');
  else offerPublishing();
}

/** Asks the service what is left of today; whoever may not post is told why. */
export async function mayPostToday(errand: Errand): Promise<boolean> {
  const isUpToDate = await errand.ask(() => UserSessionService.updateUserPermission());
  if (isUpToDate === undefined) return false;
  const { can_post, is_loaded } = SessionStore.userPermission;
  if (can_post !== 0) return true;
  const level = BlocObj.user.currentUser?.vip_level ?? 0;
  if (!isUpToDate && !is_loaded) KxDialog.alert('发布权限同步失败，请稍后重试');
  else if (level >= publishingLevel) KxDialog.alert('今日发布次数已用完，请明日再来');
  else offerPublishing();
  return false;
}
