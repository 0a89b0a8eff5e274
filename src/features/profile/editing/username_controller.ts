/*
 * Validates a new user name, submits it and marks it as pending in the store and in saved data. A
 * false result means that nothing was accepted.
 */
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';

export const longestName = 16;

/** Sends a new name in; true when the service looks at it now. */
export async function submitUsername(typed: string): Promise<boolean> {
  const name = typed.trim();
  if (name === '') return false;
  // Spreading counts code points, not UTF-16 units: an emoji of length 2 counts as one.
  if ([...name].length > longestName) {
    ToastService.show(`用户名长度需在1-${longestName}个字之间`);
    return false;
  }
  const { code, error } = await runWithLoading('正在提交...', () => UserAPI.modify(name));
  if (code !== 1) {
    ToastService.error(error ? `用户名修改失败，${error}` : '用户名修改失败');
    return false;
  }
  const user = BlocObj.user.currentUser;
  if (user) {
    BlocObj.user.add(new UpdateUser(ProfilePrivilegeHelper.markUsernamePending(user, name)));
    // The name is already submitted, so a failed save must not turn the result into an error.
    await ProfilePrivilegeHelper.savePendingUsername(user.id, name).catch(() => {});
  }
  ToastService.success('用户名已提交审核');
  return true;
}
