/*
 * Checks what surrounds the pages: tabs, the floating button, going back, routes, failed loading,
 * sign-out, theme and the answer to touches. Each test begins on a freshly opened home. Some read
 * the page through Playwright, others the phone's record or the pictures that the browser draws,
 * and faults are brought about by stopping the host or by service rules.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './support/client';
import { homeTab, openTab, Tab } from './support/home_tab';
import { limitHere } from './support/machine';

test.beforeEach(async ({ client, page }) => {
  await client.openHome(page);
});

test('every tab stays as it was left', async ({ page }) => {
  const tabs = [Tab.drama, Tab.shortVideo, Tab.live, Tab.game, Tab.community, Tab.longVideo, Tab.profile];
  for (const tab of tabs) await openTab(page, tab);
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap();
  const pages = await page.locator('[data-tab-page]').elementHandles();
  expect(pages).toHaveLength(7);
  // The mark sits on the element itself, so a tab that was built anew would come back without it,
  // and the count below would be 0.
  for (const one of pages) await one.evaluate((element) => (element as HTMLElement).setAttribute('data-mine', ''));
  for (const tab of tabs) {
    await openTab(page, tab);
    await expect(page.locator('[data-tab-page][data-mine]:not([inert])')).toHaveCount(1);
  }
});

test('the AI button goes anywhere on the screen and nowhere off it', async ({ page }) => {
  const button = page.getByRole('button', { name: 'AI伴聊' });
  // hover takes the button by its middle, so a 56 pixel button let go at (200, 300) has its corner
  // at (172, 272).
  const drag = async (x: number, y: number) => {
    await button.hover();
    await page.mouse.down();
    await page.mouse.move(x, y, { steps: 4 });
    await page.mouse.up();
    // The poll is handed back without a matcher; the caller adds one, which gives the button time
    // to settle after it is let go.
    return expect.poll(() => button.boundingBox());
  };
  // It is taken from wherever it has come to, which need not be a whole pixel.
  const at = (x: number, y: number) => ({ x: expect.closeTo(x, 0), y: expect.closeTo(y, 0) });
  await (await drag(200, 300)).toMatchObject(at(172, 272));
  await (await drag(-300, -300)).toMatchObject(at(0, 0));
  // Far beyond the corner the button stops at (337, 746): the screen is 393 by 852, and 50 pixels
  // stay free below.
  await (await drag(900, 1500)).toMatchObject(at(393 - 56, 852 - 56 - 50));
  // None of the drags may count as a tap, which would have opened the chat.
  await expect(page.getByRole('heading', { name: 'AI伴聊' })).toHaveCount(0);
});

test('going back once warns, going back twice leaves', async ({ page, phone }) => {
  const left = async () => (await phone.record()).some(({ kind }) => kind === 'exit');
  await phone.back();
  await expect(page.getByText('再按一次退出')).toBeVisible();
  expect(await left()).toBe(false);
  // A minute later the first back no longer counts, so the next one is a first back again and only
  // the one right after it leaves.
  await phone.now(Date.now() + 60_000);
  await phone.back();
  expect(await left()).toBe(false);
  await phone.back();
  expect(await left()).toBe(true);
});

test('an unknown route leaves the person where they were', async ({ page, phone }) => {
  await phone.open('/setting');
  await expect(page.getByRole('heading', { name: '设置' })).toBeVisible();
  await phone.open('/no/such/page');
  await expect(page.locator('[data-entry="/no/such/page"]')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: '设置' })).toBeVisible();
});

test('a page that cannot come says so, and comes when it is asked for again', async ({ client, page }) => {
  // The host has to stop before the tab is opened, while the tab's code is still to be fetched.
  await client.stopHost();
  await openTab(page, Tab.shortVideo);
  // The code of another tab may be on its way too.
  await expect(page.getByText('页面加载失败，请检查网络').filter({ visible: true })).toBeVisible();
  await client.startHost();
  await page.getByRole('button', { name: '重新加载' }).tap();
  await expect(page.getByRole('button', { name: '发布视频' })).toBeVisible();
});

test('whoever was signed out goes on where they were', async ({ page, service }) => {
  // Without times the refusal holds until clearRules, which therefore comes before the button:
  // otherwise the list would be refused again after signing in.
  await service.rule({ path: '/video/list', code: -6 });
  await openTab(page, Tab.shortVideo);
  await expect(page.getByText('账号已在其他设备登录')).toBeVisible();
  await expect(page.getByText(/视频加载失败/)).toBeVisible();
  await service.clearRules();
  await page.getByRole('button', { name: '使用本机账号' }).tap();
  await expect(page.getByText('账号已在其他设备登录')).toHaveCount(0);
  await expect(page.getByText(/视频加载失败/)).toHaveCount(0);
});

test('every open page follows the theme at once', async ({ page, phone }) => {
  await phone.open('/msg');
  await expect(page.getByRole('heading', { name: '消息' })).toBeVisible();
  // The home and the messages; both must be there before their colours are compared.
  await expect(page.locator('[data-entry]')).toHaveCount(2);
  const grounds = () =>
    page
      .locator('[data-entry]')
      .evaluateAll((pages) =>
        pages.map((one) => getComputedStyle(one.querySelector('[role="region"]')!).backgroundColor),
      );
  expect(await grounds()).toEqual(['rgb(247, 249, 248)', 'rgb(247, 249, 248)']);
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect.poll(grounds).toEqual(['rgb(31, 31, 31)', 'rgb(31, 31, 31)']);
});

test('a page slides in at the rate of the screen while code keeps the page busy', { tag: '@alone' }, async ({
  page,
}) => {
  // Pictures are counted through the browser's own protocol, because the page's script is blocked
  // while they are taken.
  const screen = await page.context().newCDPSession(page);
  const frames = new Map<string, number>();
  screen.on('Page.screencastFrame', ({ data, metadata, sessionId }) => {
    // The picture itself is the key, so the same picture sent twice counts once. Timestamps come
    // in seconds and are turned into the milliseconds of Date.now().
    frames.set(data, (metadata.timestamp ?? 0) * 1000);
    // The browser holds back further frames until earlier ones are acknowledged; a session that
    // has closed by then does no harm.
    void screen.send('Page.screencastFrameAck', { sessionId }).catch(() => {});
  });
  await screen.send('Page.startScreencast', { format: 'jpeg', quality: 20 });
  const [from, to] = await page.evaluate(async () => {
    window.phone!.open('/setting');
    // One frame and 20 milliseconds let the slide begin before the loop below blocks the page for
    // 220.
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn, 20)));
    const began = Date.now();
    while (Date.now() - began < 220);
    return [began, Date.now()] as const;
  });
  await expect(page.getByRole('heading', { name: '设置' })).toBeVisible();
  const meanwhile = [...frames.values()].filter((time) => time > from && time < to);
  // Eleven different pictures in 220 milliseconds make 20 a picture; none at all gives Infinity,
  // which fails as well.
  expect((to - from) / meanwhile.length, 'milliseconds a picture').toBeLessThan(limitHere(50));
});

/** What comes a moment after the home sees to fingers. */
async function seesFingers(button: Locator): Promise<void> {
  // A press sent too early is lost, so it is repeated until the button shows it. The cancel
  // afterwards lets go without a tap.
  await expect(async () => {
    await button.dispatchEvent('pointerdown', { isPrimary: true, button: 0 });
    await expect(button).toHaveAttribute('data-pressed', { timeout: 300 });
  }).toPass();
  await button.dispatchEvent('pointercancel');
  await expect(button).not.toHaveAttribute('data-pressed');
}

test('what is tapped shows it, also below the sheet that it opens', async ({ page, phone }) => {
  await phone.open('/setting');
  const row = page.getByRole('button', { name: /^主题模式/ });
  await seesFingers(row);
  // Not awaited yet: the watcher has to be in place before the tap, since the button is pressed
  // and inert together for a moment only. If that never happens, the promise stays open and the
  // test runs into its time limit.
  const seen = row.evaluate(
    (button) =>
      new Promise<boolean>((told) => {
        const look = () => button.hasAttribute('data-pressed') && button.closest('[inert]') && told(true);
        new MutationObserver(look).observe(document, { attributes: true, subtree: true });
      }),
  );
  await row.tap();
  expect(await seen).toBe(true);
  await expect(page.locator('[data-pressed]')).toHaveCount(0);
});

test('the bar hears a touch while the list above it still glides', async ({ finger, page }) => {
  const community = homeTab(page, Tab.community);
  await seesFingers(community);
  // Measured before the drag, so that nothing stands between the flick and the touch while the
  // list still glides.
  const { x, y } = (await community.boundingBox())!;
  await finger.drag([200, 700], [200, 250], 6);
  await finger.touch([x + 10, y + 10]);
  await expect(page.getByTestId('home')).toHaveAttribute('data-tab', String(Tab.community));
});
