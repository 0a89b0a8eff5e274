import { expect, type Page } from '@playwright/test';
import { device } from '../../service/testing/caller';
import { LOGINS } from '../../service/world/seeds/seed_logins';
import type { PhoneHand } from './client';

/** Signs one of the two known people in, and is back at the home. */
export async function signIn(page: Page, phone: PhoneHand, who: 'author' | 'reader'): Promise<void> {
  await phone.open('/login_password', { phone: LOGINS[who], just_close_loginsuccess: true });
  const password = page.getByLabel('请输入密码');
  await password.fill(LOGINS.password);
  // The button still moves with the keyboard that rises.
  await password.press('Enter');
  await expect(page.getByText('登录成功')).toBeVisible();
}

/** Asks for the code that this phone is sent, and types it; the number comes first where it does not stand there. */
export async function enterCode(page: Page, number?: string): Promise<void> {
  if (number) await page.getByRole('textbox', { name: '手机号' }).fill(number);
  await page.getByRole('button', { name: '获取验证码' }).tap();
  await page.getByLabel('验证码', { exact: true }).fill('2468');
}

/** Another phone signs in to the account with this number. */
export async function signInElsewhere({ service }: { service: string }, phone: string): Promise<void> {
  const other = device(service);
  await other.call('/user/verify_code', { phone });
  expect((await other.call('/user/login', { phone, verify_code: '2468' })).code).toBe(1);
}
