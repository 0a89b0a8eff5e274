/*
 * Takes a four-digit code, tries it and clears it after a refusal. The abstract class owns typing,
 * checking and resending, and a subclass says what the code is used for; here that is signing in.
 * Checking and resending share one busy flag, so neither starts while the other runs.
 */
import type { Entry } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { InputValidator } from '@/core/utils/input_validator';
import { noAnswer } from '@/domain/api_answer';
import { FormController, type FormState } from './form/form_controller';
import { finishLogin, givenPhone, type LoginArgs, scanToLogin } from './login_flow';
import { PhoneCodes } from './phone_codes';

interface CodeState extends FormState<'code'> {
  phone: string;
  code: string;
}

/** Sends a code as soon as it is complete. */
export abstract class CodeController extends FormController<'code', CodeState> {
  constructor(args: unknown) {
    super({ busy: false, phone: givenPhone(args), code: '' });
  }

  enter(code: string): void {
    // The boxes must keep showing the code that is being tried, so changes are ignored until the
    // answer is in.
    if (this.state.busy) return;
    this.edit({ code });
    // Typing 246 only updates the state; 2468 submits. The edit comes first because submit reads
    // the code from the state.
    if (code.length === 4) void this.submit();
  }

  async submit(): Promise<void> {
    const { phone, code } = this.state;
    if (!this.passes(['code', InputValidator.verifyCode(code)])) return;
    await this.send('code', async () => {
      const failure = await this.use(phone, code);
      // The next try begins with empty boxes.
      if (failure !== undefined) this.set({ code: '' });
      return failure;
    });
  }

  /**
   * Within the pause after the last message this succeeds without sending another one.
   */
  sendAgain = (): Promise<void> => this.send('code', () => PhoneCodes.send(this.state.phone));

  /** Answers why the code was refused. */
  protected abstract use(phone: string, code: string): Promise<string | undefined>;
}

export class VerifyCodePageController extends CodeController {
  override readonly pageName = 'VerifyCodePage';

  constructor(
    private readonly entry: Entry,
    private readonly args: LoginArgs = {},
  ) {
    super(args);
  }

  protected override async use(phone: string, code: string): Promise<string | undefined> {
    // The password stays empty here, just as the password page leaves the code empty.
    const answer = await UserAPI.login(phone, '', code);
    if (!this.entry.isOpen) return undefined;
    // With no answer the server may still have used up the code, so the pause is lifted as after a
    // success. Another refusal keeps the pause.
    if (answer.code === 1 || answer.code === noAnswer) PhoneCodes.used(phone);
    return finishLogin(answer, this.args);
  }

  usePassword = (): void => this.entry.replace('/login_password', { ...this.args, phone: this.state.phone });
  scan = (): void => void scanToLogin(this.args);
}
