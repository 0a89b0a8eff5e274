/*
 * Checks a phone number, has a code sent to it and opens the page that asks for the code.
 */
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { InputValidator } from '@/core/utils/input_validator';
import { FormController, type FormState } from './form/form_controller';
import { PhoneCodes } from './phone_codes';

interface BindState extends FormState<'phone'> {
  phone: string;
}

export class BindPhonePageController extends FormController<'phone', BindState> {
  override readonly pageName = 'BindPhonePage';

  constructor() {
    super({ busy: false, phone: '' });
  }

  async sendCode(): Promise<void> {
    const { phone } = this.state;
    // The login is looked at only once the number has passed, and no code is sent if either fails.
    if (!this.passes(['phone', InputValidator.phone(phone)]) || !UserSessionService.checkLogin()) return;
    await this.send('phone', async () => {
      const failure = await PhoneCodes.send(phone);
      // Without the look at disposed, a user who left while the code was being sent would be taken
      // to the next page all the same.
      if (failure === undefined && !this.disposed) void navigator.push('/my/bindphone_verifycode', { phone });
      return failure;
    });
  }
}
