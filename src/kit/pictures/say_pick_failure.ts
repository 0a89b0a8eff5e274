import { reasonOf } from '@/core/errors/reason_of';
import { PlatformFailure } from '@/platform/contract/failure';
import { phone } from '@/platform/phone';
import { KxDialog } from '../dialogs/kx_dialog';
import { ToastService } from '../toast/toast_service';

/** Says why the phone gave no file. To a closed camera belongs the way to where it is opened. */
export async function sayPickFailure(what: string, error: unknown): Promise<void> {
  if (!(error instanceof PlatformFailure && error.kind === 'refused'))
    return ToastService.error(`${what}: ${reasonOf(error)}`);
  const question = { title: '无法使用相机', text: `${what}: 请在系统设置中开启相机权限`, yes: '去设置' };
  if (await KxDialog.ask(question)) phone.openSettings();
}
