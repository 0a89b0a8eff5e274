/*
 * Drives the phone's soft keyboard and emoji panel by touch, inside the running app. The tests
 * open a route, tap a field, press keys through typeOnPhone and then look at the page, so they see
 * both what was typed and where the keys stand. The keyboard locator looks in the outer page, also
 * when the field sits in an iframe. Each test calls openHome first, and the later routes are
 * opened from there.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './support/client';
import { openTab, Tab } from './support/home_tab';
import { typeOnPhone } from './support/keyboard';

const keyboard = (page: Page) => page.getByTestId('soft-keyboard');

test('a password and a code are typed with a finger, and one touch on each button is enough', async ({
  client,
  page,
  phone,
}) => {
  // Home has to be there before phone.open is called, in this test and in the ones below.
  await client.openHome(page);
  await phone.open('/login_password');
  await page.getByLabel('手机号').tap();
  await typeOnPhone(page, '13800000001');
  await page.getByLabel('请输入密码').tap();
  await typeOnPhone(page, 'yunfan123');
  await page.getByRole('button', { name: '登录', exact: true }).tap();
  await expect(page.getByText('登录成功')).toBeVisible();

  await phone.open('/my/redeem');
  await page.getByRole('textbox', { name: '兑换码' }).tap();
  await typeOnPhone(page, 'YUNFAN2025');
  await page.getByRole('button', { name: '立即兑换' }).tap();
  await expect(page.getByText('兑换成功')).toBeVisible();
});

test('the first keyboard takes no touch from what stands above it', async ({ client, page, phone }) => {
  await client.openHome(page);
  // No glass may be visible beforehand, or the one looked for below could have been there without
  // the keyboard.
  await expect(page.getByTestId('glass').filter({ visible: true })).toHaveCount(0);
  // Not awaited here: the promise settles when the keyboard is inserted, and phone.keyboard
  // further down is what brings it. Awaiting at this point would hang.
  const touched = page.evaluate(
    () =>
      new Promise<string | undefined>((resolve) => {
        const look = new MutationObserver(() => {
          if (!document.querySelector('[data-testid="soft-keyboard"]')) return;
          look.disconnect();
          // Asked in the very callback that reports the insertion, so it tells what a touch at
          // (200, 300) would hit at the keyboard's first moment. An element without a test id
          // gives undefined, which passes the check too.
          resolve((document.elementFromPoint(200, 300) as HTMLElement).dataset.testid);
        });
        look.observe(document.body, { childList: true, subtree: true });
      }),
  );
  await phone.keyboard(300);
  expect(await touched).not.toBe('glass');
});

// Two upright screens and two wide ones. The test swaps the sides later, so 320 × 640 also runs as
// 640 × 320.
for (const [width, height] of [
  [320, 640],
  [430, 932],
  [852, 393],
  [1000, 660],
] as const)
  test(`the keyboard follows the focus on a screen of ${width} × ${height}`, async ({ client, page, phone }) => {
    await page.setViewportSize({ width, height });
    await client.openHome(page);
    await phone.open('/login_password');
    const [number, password] = [page.getByLabel('手机号'), page.getByLabel('请输入密码')];
    // One key tells the layouts apart: 5 is looked for after the number field is tapped, q after
    // the password field.
    const has = (label: string) => expect(keyboard(page).locator(`[data-key="${label}"]`)).toHaveCount(1);
    /** It stands between the upper edge of the screen and the keyboard. */
    const inSight = (field: typeof number) =>
      expect
        .poll(async () => {
          // Both boxes are read anew at each poll, since field and keyboard may still be moving.
          // Touching edges pass: a field at 200 that is 40 high fits above keys that begin at 240.
          const [line, keys] = [await field.boundingBox(), await keyboard(page).boundingBox()];
          return line!.y >= 0 && line!.y + line!.height <= keys!.y;
        })
        .toBe(true);
    await number.tap();
    await has('5');
    await inSight(number);
    await password.tap();
    await has('q');
    await inSight(password);

    // Folded away it comes back with one touch.
    await keyboard(page).locator('[data-key="收起键盘"]').tap();
    await expect(keyboard(page)).toBeHidden();
    await password.tap();
    await expect(keyboard(page)).toBeVisible();
    await typeOnPhone(page, 'a1');
    await page.getByRole('button', { name: '显示密码' }).tap();
    // The button beside the field must not take the focus, or the keyboard would fold.
    await expect(password).toBeFocused();
    await expect(keyboard(page)).toBeVisible();

    // The phone is turned.
    await page.setViewportSize({ width: height, height: width });
    await inSight(password);
    await typeOnPhone(page, 'b');
    await page.getByRole('button', { name: '清空' }).last().tap();
    await expect(password).toBeFocused();
    await typeOnPhone(page, 'c');
    // Before the clearing a1 and b were typed. A bare c shows that the field was emptied and still
    // received the next key.
    await expect(password).toHaveValue('c');

    // It stands already when the next page opens with a field of its own.
    await page.setViewportSize({ width, height });
    await phone.open('/verifycode', { phone: '13900000001' });
    const code = page.getByLabel('验证码', { exact: true });
    // No tap comes before this: the page focuses its field by itself.
    await expect(code).toBeFocused();
    await inSight(code);
    await phone.open('/my/newcashpage');
    const sum = page.getByLabel('提现金额');
    await sum.tap();
    await expect(sum).toBeFocused();
    await inSight(sum);
  });

test('a field of an embedded page is typed into, and gives the keyboard up when another page opens', async ({
  client,
  page,
  phone,
}) => {
  await client.openHome(page);
  await openTab(page, Tab.live);
  // The field lives in the iframe, so it is reached through the frame, while the keys are pressed
  // in the outer page.
  const rooms = page.locator(`[data-tab-page="${Tab.live}"]`).frameLocator('iframe');
  await rooms.getByRole('button').filter({ hasText: '篝火' }).tap();
  const field = rooms.getByRole('textbox');
  await field.tap();
  await typeOnPhone(page, 'hi');
  await expect(field).toHaveValue('hi');
  // Not under the keyboard, which the page can't see.
  await field.tap({ trial: true });
  // The line break key sends the message here: hi turns up in the log after it.
  await keyboard(page).locator('[data-key="换行"]').tap();
  await expect(rooms.getByRole('log')).toContainText('hi');
  await phone.open('/login_password');
  await expect(keyboard(page)).toBeHidden();
});

test('emoji give way to what is touched beside them, after that touch', async ({ client, page, phone }) => {
  await client.openHome(page);
  await phone.open('/my/onlineservice');
  await page.getByRole('radio', { name: '观影' }).tap();
  await page.getByLabel('问题描述').fill('画面是黑的');
  await page.getByRole('button', { name: '提交反馈' }).tap();
  await page.getByRole('button', { name: '表情' }).tap();
  const panel = page.getByRole('region', { name: '表情' });
  await expect(panel).toBeVisible();
  // Read relative to this module, so the working directory doesn't matter; base64 lets the bytes
  // travel as a string.
  const data = await readFile(new URL('../service/media/photos/boats.webp', import.meta.url), 'base64');
  await phone.pick({ name: 'boats.webp', type: 'image/webp', data });
  // The one in the talk has a sign in place of words.
  await page.getByLabel('图片', { exact: true }).tap();
  await expect(page.getByRole('log').getByRole('button', { name: '查看图片' })).toBeVisible();
  // Checked after the picture has arrived in the log, which proves that the touch did its work
  // although the panel went away.
  await expect(panel).toHaveCount(0);
});

test('a finger that scrolls has done with writing, also from the text itself', async ({
  client,
  page,
  phone,
  finger,
}) => {
  await client.openHome(page);
  const scroll = async () => {
    // Without this wait a keyboard that never came would pass as hidden after the drag.
    await expect(keyboard(page)).toBeVisible();
    await finger.drag([200, 400], [200, 300], 8);
    await expect(keyboard(page)).toBeHidden();
  };
  for (const route of ['/search', '/ai_drama/search', '/community/search']) {
    await phone.open(route);
    // Narrowed to the entry of this route, because pages opened earlier in the loop may still be
    // in the document.
    await page.locator(`[data-entry="${route}"]`).getByRole('textbox').tap();
    await scroll();
  }
  await phone.open('/thread_edit');
  // Thirty lines give the text enough height to be scrolled itself. Filling also focuses the
  // field, so no tap is needed before the drag.
  await page.getByRole('textbox', { name: '分享你的想法...' }).fill('风很大，纸船还是出发了。\n'.repeat(30));
  await scroll();
});
