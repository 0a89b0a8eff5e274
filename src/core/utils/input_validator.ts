/**
 * Judges what is typed as a phone number, password or verification code, and answers with a
 * message only when the text is refused. Each validator lists its failures in the order in which
 * they should be reported, and `check` picks the first that applies.
 */
export type ValidationResult =
  | { readonly isValid: true; readonly errorMessage?: undefined }
  | { readonly isValid: false; readonly errorMessage: string };

export const ValidationResult = {
  valid: { isValid: true } as ValidationResult,
  invalid: (errorMessage: string): ValidationResult => ({ isValid: false, errorMessage }),
};

/** Pairs of "is wrong" and what to say then; the first that applies wins. */
const check = (...failures: [boolean, string][]): ValidationResult => {
  // The conditions have all been evaluated by now, so each must cope with any text, even an empty
  // one.
  const failure = failures.find(([isWrong]) => isWrong);
  return failure ? ValidationResult.invalid(failure[1]) : ValidationResult.valid;
};

export const InputValidator = {
  // Eleven digits: a 1, then 3 to 9, then nine more.
  phone: (text: string) => check([text === '', '请输入手机号'], [!/^1[3-9]\d{9}$/.test(text), '请输入正确的手机号']),

  password: (text: string) =>
    check([text === '', '请输入密码'], [text.length < 6, '密码至少6位'], [text.length > 20, '密码最多20位']),

  verifyCode: (text: string) =>
    check(
      [text === '', '请输入验证码'],
      [text.length !== 4, '验证码应为4位'],
      [!/^\d+$/.test(text), '验证码只能是数字'],
    ),
};
