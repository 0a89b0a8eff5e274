/*
 * Walks through the user's own pages as a signed-in author: favourites, play records, sales,
 * income, referrals and the poster. Every test starts from a fresh sign-in and then compares what
 * one page says with another page, with the service's rules or with files in the client's data
 * folder. Opened pages lie over one another, so locators often take the last match or only visible
 * ones.
 */
import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { expect, test } from './support/client';
import type { Finger } from './support/finger';
import { readSavedCode } from './support/qr';
import { signIn } from './support/sign_in';

// Each is a long road with a start of its own.
test.slow();

// The home must be open before signing in, and each test relies on both.
test.beforeEach(async ({ client, page, phone }) => {
  await client.openHome(page);
  await signIn(page, phone, 'author');
});

/**
 * Takes the number at the start of the line, so "12 条收藏" gives 12. It throws when no such line is
 * there.
 */
const counted = async (page: Page) =>
  Number(
    (await page
      .getByText(/^\d+ 条(收藏|记录)/)
      .last()
      .textContent())!.match(/\d+/)![0],
  );

/** Scrolls until the list says that this is all. */
async function toTheEnd(page: Page, finger: Finger): Promise<void> {
  // Also the end of the list beneath is out of sight.
  await expect(page.getByText('暂无更多数据').filter({ visible: true })).toHaveCount(0);
  // The last match belongs to the page on top; earlier ones may lie on pages beneath.
  await finger.scrollTo(page.getByText('暂无更多数据').last());
}

test('favourites and records are removed, also while the network is slow, and play in the right player', async ({
  page,
  phone,
  service,
}) => {
  await phone.open('/my/favorite');
  const cards = page.getByRole('checkbox');
  await expect(page.getByText('已收藏')).toBeVisible();
  const before = await counted(page);
  await page.getByRole('button', { name: '编辑' }).tap();
  // The label is kept because after the removal another card is the first one.
  const first = (await cards.first().getAttribute('aria-label'))!;
  await cards.nth(0).check();
  await cards.nth(1).check();
  // A single removal is held back for a minute, long enough to look at the button and the tabs
  // while it is under way.
  await service.rule({ path: '/favorites/remove', delay: 60_000, times: 1 });
  await page.getByRole('button', { name: '删除(2)' }).tap();
  await expect(page.getByText('确定删除2条长/短视频收藏吗？')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap();
  await expect(page.getByRole('button', { name: '处理中…' })).toBeDisabled();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // A forced tap skips the checks of whether the tab can be touched, for here it is meant to have
  // no effect: the old tab has to stay selected.
  await page.getByRole('tab', { name: 'AI短剧' }).tap({ force: true });
  await expect(page.getByRole('tab', { name: '长/短视频' })).toHaveAttribute('aria-selected', 'true');
  await service.clearRules();
  await expect(page.getByRole('checkbox', { name: first })).toHaveCount(0);
  await page.getByRole('button', { name: '取消' }).tap();
  // The count was read before editing, so exactly the two ticked cards may be missing.
  expect(await counted(page)).toBe(before - 2);

  await phone.back();
  await expect(page.getByText('已收藏')).toHaveCount(0);
  await phone.open('/my/playrecord');
  await expect(page.getByText('最近观看')).toBeVisible();
  // The card is sought only in the entry that is current, since cards of other pages may still be
  // in the document.
  const card = page.locator('[data-entry][data-current]').last().getByRole('article').first();
  const title = (await card.getByRole('heading').textContent())!;
  await card.getByRole('button').first().tap();
  await expect(page.getByRole('button', { name: '下载' }).last()).toBeVisible();
  await expect(page.getByText(title).filter({ visible: true }).first()).toBeVisible();
  await phone.back();
  await page.getByRole('button', { name: '编辑' }).tap();
  await page.getByRole('button', { name: '一键清空' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: '清空' }).tap();
  await expect(page.getByText('暂无播放记录')).toBeVisible();
});

test('own works lead to their sales; ledger and referrals add up to what the service says', async ({
  finger,
  page,
  phone,
}) => {
  await phone.open('/my/works');
  await expect(page.getByText('已发布').first()).toBeVisible();
  await phone.open('/my/video_paid');
  const earned = page.getByRole('button', { name: /购买人数.*总收益/ });
  // The total is taken from the button before it is tapped, to be found again at the end of the
  // list it opens.
  const total = (await earned.textContent())!.match(/¥[\d.]+/)![0];
  await earned.tap();
  await expect(page.getByText(/^\d{4}-\d\d-\d\d \d\d:\d\d$/).last()).toBeVisible();
  await toTheEnd(page, finger);
  await expect(page.getByText(total, { exact: true }).last()).toBeVisible();

  await phone.open('/my');
  // The first character is the currency sign; without cutting it off, Number would give NaN below.
  const balance = (await page.getByTestId('wallet_balance').textContent())!.slice(1);
  await phone.open('/my/income');
  await toTheEnd(page, finger);
  const totals = (await page.getByText('总收入').last().locator('..').textContent())!;
  // Sums are turned into whole cents, because fractions do not add up exactly: 19.99 × 100 is
  // 1998.9999999999998 and is rounded to 1999. Income less expense, divided by 100, must then
  // equal the balance.
  const [, income, expense] = /总收入¥([\d.]+).*¥([\d.]+)总支出$/
    .exec(totals)!
    .map((sum) => Math.round(Number(sum) * 100));
  expect((income! - expense!) / 100).toBe(Number(balance));

  await phone.open('/my/agent/list');
  await expect(page.getByText('12 人')).toBeVisible();
});

test('the poster carries the own link; a poster that was not saved is no success', async ({ client, page, phone }) => {
  // The permission is given beforehand, so that saving depends on nothing but the files.
  await phone.permission('storage', 'granted');
  await phone.open('/my/publicity');
  await expect(page.getByRole('img', { name: '推广二维码' })).toBeVisible();
  await page.getByRole('button', { name: '保存二维码' }).tap();
  await expect(page.getByText('推广二维码成功保存到相册')).toBeVisible();
  await page.getByRole('button', { name: '复制推广链接' }).tap();
  // Reads the latest copy from the phone's record. It is undefined until there is one, so it is
  // polled.
  const copied = async () => (await phone.record()).findLast(({ kind }) => kind === 'copy')?.value;
  // The expected link is read from the code in the saved picture, so the poster must have been
  // saved before this, and both must carry the same link.
  await expect.poll(copied).toBe(`精彩大片，免费观看 ${await readSavedCode(client.data)}`);

  const gallery = join(client.data, 'gallery');
  await rm(gallery, { recursive: true });
  // A plain file now has the directory's name, so nothing can be written beneath it and saving has
  // to fail.
  await writeFile(gallery, 'no directory');
  await page.getByRole('button', { name: '保存二维码' }).tap();
  await expect(page.getByText('保存失败，请重试')).toBeVisible();
});
