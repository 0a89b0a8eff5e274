import { expect, type Page } from '@playwright/test';
import { LOGINS } from '../../service/world/seeds/seed_logins';
import type { PhoneHand } from './client';

/** Signs one of the two known people in, and is back at the home. */
export async function signIn(page: Page, phone: PhoneHand, who: 'author' | 'reader'): Promise<void> {
  await phone.open('/login_password', { phone: LOGINS[who], just_close_loginsuccess: true });
  await page.getByLabel('请输入密码').fill(LOGINS.password);
  await page.getByRole('button', { name: '登录', exact: true }).tap();
  await expect(page.getByText('登录成功')).toBeVisible();
}
