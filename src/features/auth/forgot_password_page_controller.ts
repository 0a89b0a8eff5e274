/*
 * Sends a code to a phone and uses it to set a new password. sendCode and submit each check the
 * fields they need before they call the service, and both run inside send, which gets the name of
 * a field and a function that answers a failure text or undefined. A reset that worked closes the
 * page with the phone.
 */
import type { Entry } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { InputValidator, ValidationResult } from '@/core/utils/input_validator';
import { noAnswer } from '@/domain/api_answer';
import { ToastService } from '@/kit/toast/toast_service';
import { FormController, type FormState } from './form/form_controller';
import { givenPhone } from './login_flow';
import { PhoneCodes } from './phone_codes';

type Names = 'phone' | 'code' | 'password' | 'password2';
/**
 * Each name stands for a text in the state and for the field that an error belongs to, so a new
 * field starts with Names.
 */
type ForgotState = FormState<Names> & Record<Names, string>;

export class ForgotPasswordPageController extends FormController<Names, ForgotState> {
  override readonly pageName = 'ForgotPasswordPage';

  constructor(
    args: unknown,
    private readonly entry: Entry,
  ) {
    super({ busy: false, phone: givenPhone(args), code: '', password: '', password2: '' });
  }

  sendCode = async (): Promise<void> => {
    const { phone } = this.state;
    // Checks the phone alone, as the other fields may still be empty at this point.
    if (this.passes(['phone', InputValidator.phone(phone)])) await this.send('phone', () => PhoneCodes.send(phone));
  };

  async submit(): Promise<void> {
    const { phone, code, password, password2 } = this.state;
    const areSame = password === password2 ? ValidationResult.valid : ValidationResult.invalid('两次输入的密码不一致');
    // All four checks go into one call, the comparison of the two passwords among them.
    const passes = this.passes(
      ['phone', InputValidator.phone(phone)],
      ['code', InputValidator.verifyCode(code)],
      ['password', InputValidator.password(password)],
      ['password2', areSame],
    );
    if (!passes) return;
    await this.send('code', async () => {
      const { code: result, error } = await UserAPI.resetPassword(password, password2, phone, code);
      // After a lost answer the code may be spent as well, so it is marked as used in both cases.
      if (result === 1 || result === noAnswer) PhoneCodes.used(phone);
      // It is not known here whether the reset went through, so the text tells the user to try the
      // new password.
      if (result === noAnswer) return '网络中断。若密码已重置，可直接用新密码登录';
      if (result !== 1) return error || '密码重置失败，请稍后重试';
      ToastService.success('密码已重置，请用新密码登录');
      this.entry.close(phone);
      return undefined;
    });
  }
}
