import { expect, type Page } from '@playwright/test';
import type { PhoneHand } from './client';

/** The page that is on top. */
export const top = (page: Page) => page.locator('[data-entry]').last();

/** Every screen that speaks of the wallet says this sum, such as "90.70". */
export async function expectBalance(page: Page, phone: PhoneHand, sum: string): Promise<void> {
  for (const [route, place] of [
    ['/my', 'wallet_balance'],
    ['/my/recharge', 'balance'],
    ['/my/moneyconvert', 'balance'],
  ]) {
    await phone.open(route!);
    await expect(top(page).getByTestId(place!), route).toHaveText(`¥${sum}`);
    await phone.back();
  }
  await phone.open('/my/newcashpage');
  await expect(top(page)).toContainText(`余额¥${sum}`);
  await phone.back();
}

/** What the ledger tells adds up to this sum. */
export async function expectLedger(page: Page, phone: PhoneHand, sum: string): Promise<void> {
  await phone.open('/my/income');
  await expect(top(page).getByText('暂无更多数据')).toBeVisible();
  // What stood for the totals is still there while it fades.
  await expect(async () => {
    const [, income, expense] = /总收入¥([\d.]+).*¥([\d.]+)总支出/.exec((await top(page).textContent())!)!;
    expect((Number(income) - Number(expense)).toFixed(2)).toBe(sum);
  }).toPass();
  await phone.back();
}
