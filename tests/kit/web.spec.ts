/*
 * Opens addresses from a page of links and checks what is said of each: a refusal, a missing page,
 * a failed connection, or the page's own title and content.
 */
import { expect, test } from './kit';

test('a web page opens with its own title; forbidden and missing ones say so', async ({ page, open, phone }) => {
  await open('web');
  for (const [address, text] of [
    ['javascript:alert(1)', '无法打开这个链接'],
    ['nothing', '网页无法打开（404）'],
    ['http://127.0.0.1:9/', '网页加载失败，请检查网络'],
  ] as const) {
    await page.getByRole('button', { name: address }).tap();
    await expect(page.getByText(text)).toBeVisible();
    // Going back and seeing the message vanish keeps one round from passing on the text of
    // another.
    await phone.back();
    await expect(page.getByText(text)).toHaveCount(0);
  }
  await page.getByRole('button', { name: 'help' }).tap();
  await expect(page.getByRole('heading', { name: '使用指南 · 云帆' })).toBeVisible();
  await expect(page.frameLocator('iframe').getByText('云帆使用指南')).toBeVisible();
});
