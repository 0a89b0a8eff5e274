import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { atHome, expect, type PhoneHand, phoneOf, test } from '../support/client';
import { openTab, Tab } from '../support/home_tab';
import { top } from '../support/purse';
import { signIn } from '../support/sign_in';

test.setTimeout(240_000);
test.use({ actionTimeout: 20_000 });

async function openProfile(page: Page): Promise<void> {
  // The home of the account before may still be leaving.
  await expect(page.getByTestId('home')).toHaveCount(1);
  await openTab(page, Tab.profile);
}

const name = (page: Page) => page.getByTestId('profile_name').filter({ visible: true }).last();

async function search(phone: PhoneHand, page: Page, keyword: string): Promise<void> {
  await phone.open('/search', { keyword });
  await expect(top(page).getByRole('article').first()).toBeVisible();
  await phone.back();
}

async function expectSearched(phone: PhoneHand, page: Page, keyword: string, times: 0 | 1): Promise<void> {
  await phone.open('/search');
  await expect(top(page).getByText('猜你想搜')).toBeVisible();
  await expect(top(page).getByText(keyword, { exact: true })).toHaveCount(times);
  await phone.back();
}

test('two phones and two accounts: a card moves its person, and nobody finds what is the other one’s', async ({
  client,
  context,
  browser,
  page,
  phone,
}) => {
  await client.openHome(page);
  await openProfile(page);
  const own = (await name(page).textContent())!;
  await search(phone, page, '帐篷');
  await phone.open('/setting');
  await page.getByRole('button', { name: /主题模式/ }).tap();
  await page.getByRole('button', { name: '深色模式' }).tap();
  await phone.back();
  const tab = await context.newPage();
  await client.open(tab);
  await openProfile(tab);
  await expect(name(tab)).toHaveText(own);
  await page.getByRole('button', { name: '在这里继续' }).tap();
  await expect(tab.getByRole('button', { name: '在这里继续' })).toBeVisible();

  const second = await client.another();
  const secondPage = await (await browser.newContext({ hasTouch: true })).newPage();
  const secondPhone = phoneOf(secondPage);
  await second.openHome(secondPage);
  await signIn(secondPage, secondPhone, 'author');
  await openProfile(secondPage);
  const author = (await name(secondPage).textContent())!;
  await search(secondPhone, secondPage, '小笼包');
  await secondPhone.permission('storage', 'granted');
  await secondPhone.open('/my/userguid');
  await secondPage.getByRole('button', { name: '保存到相册' }).tap();
  await expect(secondPage.getByText('身份卡已保存到相册')).toBeVisible();
  await secondPhone.back();
  const gallery = join(second.data, 'gallery');
  const card = await readFile(join(gallery, (await readdir(gallery))[0]!), 'base64');

  await phone.permission('camera', 'permanently_denied');
  await phone.open('/my/scan');
  await phone.pick({ name: 'card.png', type: 'image/png', data: card });
  await page.getByRole('button', { name: '从相册选择二维码' }).last().tap();
  await page.getByRole('dialog').getByRole('button', { name: '登录' }).tap();
  await openProfile(page);
  await expect(name(page)).toHaveText(author);
  await tab.getByRole('button', { name: '在这里继续' }).tap();
  await openProfile(tab);
  await expect(name(tab)).toHaveText(author);
  await page.getByRole('button', { name: '在这里继续' }).tap();
  await atHome(page);
  await expectSearched(phone, page, '帐篷', 0);
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');

  await openTab(secondPage, Tab.longVideo);
  await openProfile(secondPage);
  await secondPage.getByRole('button', { name: '使用本机账号' }).tap();
  await expect(secondPage.getByRole('dialog')).toHaveCount(0);
  await openProfile(secondPage);
  await expect(name(secondPage)).not.toHaveText(author);
  await expectSearched(secondPhone, secondPage, '小笼包', 0);

  // Each finds again what is theirs.
  await phone.open('/relogin');
  await top(page)
    .getByRole('button', { name: /本机账号/ })
    .tap();
  await expect(page.getByText('已切换到本机账号')).toBeVisible();
  await openProfile(page);
  await expect(name(page)).toHaveText(own);
  await expectSearched(phone, page, '帐篷', 1);
  await client.open(page);
  await openProfile(page);
  await expect(name(page)).toHaveText(own);
  await secondPage.context().close();
  await second.close();
});
