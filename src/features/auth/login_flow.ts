import { reasonOf } from '@/core/errors/reason_of';
import { LoginNavigationArgs } from '@/core/router/login_navigation_args';
import { navigator } from '@/core/router/navigator';
import type { Account } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import type { ApiAnswer } from '@/domain/api_answer';
import { isObject } from '@/domain/parse';
import { AccountService } from '@/shared/account/account_service';
import { openHome } from '@/shared/account/open_home';
import { phoneDigits } from './form/phone_number';

/** What the login pages are opened with, and hand on to each other. */
export interface LoginArgs {
  phone?: string;
  just_close_loginsuccess?: unknown;
}

const loginPages = new Set(['/login', '/login_password', '/verifycode', '/forgot_password']);

export const givenPhone = (args: unknown): string =>
  isObject(args) && typeof args.phone === 'string' ? phoneDigits(args.phone) : '';

/** Goes on as the account of a successful answer and leaves the login pages. Answers why that failed. */
export async function finishLogin(answer: ApiAnswer<Account>, args: LoginArgs): Promise<string | undefined> {
  if (answer.code !== 1) return answer.error || '登录失败，请稍后重试';
  try {
    await AccountService.enter(answer, '登录成功');
  } catch (error) {
    return `登录失败，${reasonOf(error, '请稍后重试')}`;
  }
  leaveLogin(args);
  return undefined;
}

/** Back to the page that asked for the sign-in, or to a fresh home shell. */
function leaveLogin(args: LoginArgs): void {
  const isOther = ({ name }: { name: string }) => !loginPages.has(name);
  const isAsked = navigator.stack.some((entry) => entry.spec.kind === 'page' && isOther(entry));
  if (LoginNavigationArgs.shouldCloseOnSuccess(args) && isAsked) navigator.popUntil(isOther);
  else openHome();
}

/** The scanner opens the home shell by itself unless it shall only close. */
export async function scanToLogin(args: LoginArgs): Promise<void> {
  await navigator.push('/my/scan', { just_close_loginsuccess: args.just_close_loginsuccess });
  if (LoginNavigationArgs.shouldCloseOnSuccess(args) && BlocObj.user.isLogin) leaveLogin(args);
}
