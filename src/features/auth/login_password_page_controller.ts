/*
 * Checks number and password, signs in with them and leaves the login pages through finishLogin.
 * It also leads to the code page, the scanner and the password reset, taking the typed number
 * along where it is of use.
 */
import { type Entry, navigator } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { InputValidator } from '@/core/utils/input_validator';
import { FormController, type FormState } from './form/form_controller';
import { finishLogin, givenPhone, type LoginArgs, scanToLogin } from './login_flow';

type Names = 'phone' | 'password';

interface PasswordState extends FormState<Names> {
  phone: string;
  password: string;
}

export class LoginPasswordPageController extends FormController<Names, PasswordState> {
  override readonly pageName = 'LoginPasswordPage';

  constructor(
    private readonly entry: Entry,
    private readonly args: LoginArgs = {},
  ) {
    super({ busy: false, phone: givenPhone(args), password: '' });
  }

  async submit(): Promise<void> {
    const { phone, password } = this.state;
    const { phone: isPhone, password: isPassword } = InputValidator;
    // The first failing check is the one shown, so a bad number is reported before a bad password.
    if (!this.passes(['phone', isPhone(phone)], ['password', isPassword(password)])) return;
    await this.send('password', async () => {
      const answer = await UserAPI.login(phone, password, '');
      // Once the page is gone its answer is dropped, and no account is entered behind the person's
      // back.
      return this.disposed ? undefined : finishLogin(answer, this.args);
    });
  }

  /** Comes back with the number whose password is new. */
  forgot = async (): Promise<void> => {
    const phone = await navigator.push('/forgot_password', { phone: this.state.phone });
    // Leaving the reset without a number gives no string and keeps the form as it was.
    if (typeof phone === 'string') this.edit({ phone, password: '' });
  };

  useCode = (): void => this.entry.replace('/login', { ...this.args, phone: this.state.phone });
  scan = (): void => void scanToLogin(this.args);
}
