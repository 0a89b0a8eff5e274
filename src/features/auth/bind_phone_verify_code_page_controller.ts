/*
 * Binds a phone to the account with the code that was entered. The method answers undefined on
 * success and otherwise the text of the failure. When the answer is lost, the refreshed user
 * decides whether it worked.
 */
import { navigator } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { noAnswer } from '@/domain/api_answer';
import { ToastService } from '@/kit/toast/toast_service';
import { PhoneCodes } from './phone_codes';
import { CodeController } from './verify_code_page_controller';

/**
 * Both steps of the binding; on success they are left together, back to the page before them.
 */
const pages = new Set(['/my/bindphone', '/my/bindphone_verifycode']);

export class BindPhoneVerifyCodePageController extends CodeController {
  override readonly pageName = 'BindPhoneVerifyCodePage';

  protected override async use(phone: string, code: string): Promise<string | undefined> {
    const { code: result, error } = await UserAPI.bindingPhone(phone, code);
    // A lost answer counts too, since the service may already have taken the code.
    if (result === 1 || result === noAnswer) PhoneCodes.used(phone);
    // An answer that was lost says nothing; the account does.
    if (result === noAnswer) await UserSessionService.refreshUserInfo();
    // Whatever the result, an account that has this very phone by now counts as bound; otherwise
    // the service's own text comes before the general one.
    if (result !== 1 && BlocObj.user.currentUser?.phone !== phone) return error || '绑定失败，请稍后重试';
    ToastService.success('手机号绑定成功');
    if (!this.disposed) navigator.popUntil(({ name }) => !pages.has(name));
    return undefined;
  }
}
