/*
 * Drives the long list as a user would: pulling to refresh, wheeling to the end, and pressing the
 * page's own buttons that make the next request fail or stay unanswered. The checks go by what can
 * be seen, namely the refreshing status, the number of drawn cards and the error text.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './kit';

const refreshing = (page: Page) => page.getByRole('status', { name: '刷新中' });

test('a list refreshes by finger, mouse, trackpad and code', async ({ page, open, finger }) => {
  await open('long_list');
  await expect(page.getByRole('article').first()).toBeVisible();
  const ways: Record<string, () => Promise<void>> = {
    finger: () => finger.drag([200, 200], [200, 460]),
    async mouse() {
      await page.mouse.move(200, 200);
      await page.mouse.down();
      // Twelve steps send moves along the way, where a single jump would give the page no drag to
      // follow.
      await page.mouse.move(200, 460, { steps: 12 });
      await page.mouse.up();
    },
    async trackpad() {
      await page.mouse.move(200, 400);
      // Twelve turns of 40 pixels add up to a pull of 480.
      for (let turn = 0; turn < 12; turn++) await page.mouse.wheel(0, -40);
    },
    code: () => page.getByRole('button', { name: '刷新', exact: true }).tap(),
  };
  for (const [way, pull] of Object.entries(ways)) {
    await test.step(way, async () => {
      await pull();
      await expect(refreshing(page)).toBeVisible();
      // Waits for the end of this refresh, so that the next way cannot pass on the status left by
      // the one before.
      await expect(refreshing(page)).toHaveCount(0);
    });
  }
  // A pull of 40 pixels, against 260 above, is too short to refresh.
  await finger.drag([200, 200], [200, 240]);
  await expect(refreshing(page)).toHaveCount(0);
});

test('a list loads more towards its end, says when that fails and goes on from there', async ({ page, open }) => {
  await open('long_list');
  const cards = page.getByRole('article');
  await expect(cards.first()).toBeVisible();
  await page.getByRole('button', { name: '下次失败' }).tap();
  const end = async () => {
    await page.mouse.move(200, 400);
    await page.mouse.wheel(0, 50_000);
  };
  await end();
  const retry = page.getByRole('button', { name: /网络出错啦/ });
  await expect(retry).toBeVisible();
  // Rows are drawn when they come near the screen.
  const drawn = await cards.count();
  await retry.tap();
  await expect.poll(() => cards.count()).toBeGreaterThan(drawn);

  await page.getByRole('button', { name: '下次失败' }).tap();
  await page.getByRole('button', { name: '刷新', exact: true }).tap();
  await expect(page.getByText('视频加载失败：网络连接超时')).toBeVisible();
  // The failed refresh has to leave the rows standing beside its message.
  expect(await cards.count()).toBeGreaterThan(drawn);
});

test('a refresh that gets no answer ends, and says so', async ({ page, open }) => {
  // Installed before the page opens, so that the page's timers run on the clock that is moved by
  // 31 seconds below.
  await page.clock.install();
  await open('long_list');
  await expect(page.getByRole('article').first()).toBeVisible();
  await page.getByRole('button', { name: '下次不答' }).tap();
  await page.getByRole('button', { name: '刷新', exact: true }).tap();
  await expect(refreshing(page)).toBeVisible();
  await page.clock.fastForward(31_000);
  await expect(refreshing(page)).toHaveCount(0);
  await expect(page.getByText('视频加载失败：网络连接超时')).toBeVisible();
});

test('the first rows appear over what stood for them', async ({ page, open }) => {
  // Runs before the page's own scripts, so the observer is there when the first article comes. It
  // looks once, at that moment, and leaves the answer on the html element, where the test can read
  // it later.
  await page.addInitScript(() => {
    const looking = new MutationObserver(() => {
      if (!document.querySelector('article')) return;
      looking.disconnect();
      const { dataset } = document.documentElement;
      dataset.under = document.querySelector('[aria-label="加载中"]') ? 'skeleton' : 'nothing';
    });
    looking.observe(document, { childList: true, subtree: true });
  });
  await open('long_list');
  await expect(page.locator('html')).toHaveAttribute('data-under', 'skeleton');
  await expect(page.locator('[aria-label="加载中"]')).toHaveCount(0);
});
