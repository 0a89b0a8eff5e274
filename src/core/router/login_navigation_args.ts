import { isObject } from '@/domain/parse';

const yes: ReadonlySet<unknown> = new Set([true, 1, 'true', '1', 'yes']);

export const LoginNavigationArgs = {
  /** Whether a sign-in leads back to the page below instead of a fresh home shell. */
  shouldCloseOnSuccess(args: unknown): boolean {
    const value = isObject(args) ? args.just_close_loginsuccess : args;
    return yes.has(typeof value === 'string' ? value.trim().toLowerCase() : value);
  },
};
