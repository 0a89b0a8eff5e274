/*
 * Holds the number on the login page, requests a code for it and moves on to the code page. The
 * opening arguments are passed along at each step, so the last page still knows how to leave the
 * login.
 */
import { type Entry, navigator } from '@/core/router/navigator';
import { InputValidator } from '@/core/utils/input_validator';
import { FormController, type FormState } from './form/form_controller';
import { givenPhone, type LoginArgs, scanToLogin } from './login_flow';
import { PhoneCodes } from './phone_codes';

interface LoginState extends FormState<'phone'> {
  phone: string;
}

export class LoginPageController extends FormController<'phone', LoginState> {
  override readonly pageName = 'LoginPage';

  constructor(
    private readonly entry: Entry,
    private readonly args: LoginArgs = {},
  ) {
    super({ busy: false, phone: givenPhone(args) });
  }

  /** A number that has just got its code goes straight on. */
  async sendCode(): Promise<void> {
    const { phone } = this.state;
    if (!this.passes(['phone', InputValidator.phone(phone)])) return;
    await this.send('phone', async () => {
      const failure = await PhoneCodes.send(phone);
      // A send within the pause also answers undefined, so it leads here without another message.
      // A page closed meanwhile must not open the next one.
      if (failure === undefined && !this.disposed) void navigator.push('/verifycode', { ...this.args, phone });
      return failure;
    });
  }

  /**
   * An arrow field keeps its this when handed over as a bare callback. The typed number comes
   * after the spread so that it wins over the one in args.
   */
  usePassword = (): void => this.entry.replace('/login_password', { ...this.args, phone: this.state.phone });
  scan = (): void => void scanToLogin(this.args);
}
