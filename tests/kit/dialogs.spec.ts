/*
 * Tests how dialogs, sheets and toasts of the kit open, take input and leave. Most tests open the
 * page of dialogs, touch a row and then answer by button, key, finger or the phone's back. Where
 * something lasts a few frames, the measuring runs inside the page, since a round trip from the
 * test could miss it. Checks for a count of zero wait until a dialog has left the document, not
 * just the screen.
 */
import { expect, test } from './kit';

test('a question closes before it does what was chosen, and waits for a choice', async ({ page, open, phone }) => {
  await open('dialogs');
  const card = page.getByRole('dialog');
  await page.getByText('询问').tap();
  // Once it can be touched at all.
  await page.getByRole('button', { name: '去充值' }).tap({ trial: true });
  // A touch beside the card, on the shade, must leave the question standing.
  await page.touchscreen.tap(20, 800);
  await expect(card).toBeVisible();
  // The second click lands while the card is closing and must not count, hence one confirmation
  // below.
  await page.getByRole('button', { name: '去充值' }).dblclick();
  await expect(page.getByText('已确定')).toHaveCount(1);
  await expect(card).toHaveCount(0);

  await page.getByText('询问').tap();
  await phone.back();
  await expect(card).toHaveCount(0);
  // Going back closes the question without running its cancel action either.
  await expect(page.getByText('已取消')).toHaveCount(0);
});

test('pages and dialogs take the focus, and give it back', async ({ page, open }) => {
  await open('dialogs');
  await expect(page.getByRole('region', { name: '弹窗' })).toBeFocused();
  for (const name of ['询问', '外观']) {
    const opener = page.getByRole('button', { name });
    await opener.focus();
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeFocused();
    await page.keyboard.press('Escape');
    await expect(opener).toBeFocused();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

test('waiting cannot be left, and ends when the work fails', async ({ page, open, phone }) => {
  await open('dialogs');
  await page.getByText('等待').tap();
  await expect(page.getByText('支付中...')).toBeVisible();
  await phone.back();
  // Going back has no effect while the work runs; the failure that follows is what ends the
  // waiting.
  await expect(page.getByText('支付中...')).toBeVisible();
  await expect(page.getByText('余额不足')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a sheet gives the choice, and closes when it is pulled down', async ({ page, open, finger }) => {
  await open('dialogs');
  await page.getByText('外观').tap();
  // The mark is on what was taken while the sheet leaves.
  const mark = await page.getByRole('button', { name: '深色' }).evaluate(async (choice: HTMLElement) => {
    choice.click();
    await new Promise(requestAnimationFrame);
    return choice.ariaPressed;
  });
  expect(mark).toBe('true');
  await expect(page.getByRole('button', { name: '外观 深色' })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.getByText('外观').tap();
  const sheet = page.getByRole('dialog');
  // No transform means that the sheet has finished sliding in. A box measured earlier would put
  // the finger in the wrong place.
  await expect(sheet).toHaveCSS('transform', 'none');
  const { y } = (await sheet.boundingBox())!;
  // By its rows as well as by its grip.
  await finger.drag([196, y + 100], [196, y + 300]);
  await expect(sheet).toHaveCount(0);
});

test('a flung sheet goes on at the speed of the finger, and the shade leaves with it', { tag: '@alone' }, async ({
  page,
  open,
  finger,
}) => {
  await open('dialogs');
  await page.getByText('外观').tap();
  const sheet = page.getByRole('dialog');
  await expect(sheet).toHaveCSS('transform', 'none');
  const { y } = (await sheet.boundingBox())!;
  // Started before the drag and awaited after it, so that the listener is in place when the finger
  // lifts.
  const way = page.evaluate(async () => {
    const look = () => {
      const ground = document.querySelector('[role="dialog"] > *');
      // The strongest of all shades counts, as several may be in the document.
      const shade = Math.max(
        ...[...document.querySelectorAll('[data-shade]')].map((e) => +getComputedStyle(e).opacity),
      );
      return { time: Number(document.timeline.currentTime), top: ground?.getBoundingClientRect().top, shade };
    };
    const frame = () => new Promise(requestAnimationFrame);
    await new Promise((left) => addEventListener('pointerup', left, { once: true, capture: true }));
    await frame();
    const first = look();
    let last = first;
    // Runs for at least 60 milliseconds of the document's timeline, so a slow frame lengthens the
    // time and the distance alike.
    while (last.time - first.time < 60) {
      await frame();
      last = look();
    }
    // Pixels per millisecond: from 500 to 560 in 60 is 1. If the sheet has gone by then, the lower
    // edge of the window stands in for its top.
    return {
      speed: ((last.top ?? innerHeight) - first.top!) / (last.time - first.time),
      first: first.shade,
      last: last.shade,
    };
  });
  // As fast as a page pixel a millisecond.
  await finger.drag([196, y + 10], [196, y + 110], 6);
  const { speed, first, last } = await way;
  expect(speed).toBeGreaterThan(0.7);
  // The shade has already paled with the drag, and must go on doing so after the release.
  expect(first).toBeLessThan(0.5);
  expect(last).toBeLessThan(first);
  await expect(sheet).toHaveCount(0);
});

test('a toast fades before it goes', async ({ page, open }) => {
  await open('dialogs');
  await page.getByText('提示', { exact: true }).tap();
  await expect(page.getByText('今日下载次数已用完')).toBeVisible();
  const last = await page.evaluate(async () => {
    const toast = [...document.querySelectorAll('p')].find((one) => one.textContent === '今日下载次数已用完')!;
    const seen = { opacity: 1, isFading: false };
    // Each frame overwrites the last, so what remains is the state just before the toast was
    // removed.
    while (toast.isConnected) {
      seen.opacity = Number(getComputedStyle(toast).opacity);
      seen.isFading = toast.getAnimations().length > 0;
      await new Promise(requestAnimationFrame);
    }
    return seen;
  });
  // With zero digits closeTo allows less than 0.5 either way, as the last frame need not be fully
  // transparent.
  expect(last).toEqual({ opacity: expect.closeTo(0, 0), isFading: true });
});

for (const { row, button, leadsTo } of [
  { row: '会员专属', button: '立即去开通', leadsTo: '/my/vip' },
  { row: '绑定手机', button: '立即绑定', leadsTo: '/my/bindphone' },
])
  test(`the dialog "${row}" gives way to ${leadsTo}`, async ({ page, open, phone }) => {
    await open('dialogs');
    await page.getByText(row).tap();
    // First the dialog is dismissed, to show that going back closes it without leading on.
    await phone.back();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await page.getByText(row).tap();
    await page.getByRole('button', { name: button }).dblclick();
    // A double click must open the page once, not twice.
    await expect(page.locator(`[data-entry="${leadsTo}"]`)).toHaveCount(1);
    await expect(page.getByRole('dialog')).toHaveCount(0);

    // Neither stays when the page is given up before it has arrived.
    await phone.back();
    await page.getByText(row).tap();
    // Click and back run in the same task, so the page is given up before it can have arrived.
    await page.getByRole('button', { name: button }).evaluate((one: HTMLElement) => {
      one.click();
      void window.phone!.back();
    });
    await expect(page.locator('[data-entry]')).toHaveCount(1);
  });

test('a list of choices opens where the chosen one is', async ({ page, open, phone }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await open('full_dialogs');
  for (const name of ['choice', 'board', 'episodes', 'channels']) {
    // With void nothing is returned to wait for; the call's own promise might last as long as the
    // dialog is open.
    await page.evaluate((name) => void window.dialogs![name]!(), name);
    const chosen = page.getByRole('dialog').locator('[aria-pressed="true"], [aria-current="true"]');
    // Where several elements are marked, the last is taken, and it has to be in view entirely.
    await expect(chosen.last()).toBeInViewport({ ratio: 1 });
    await phone.back();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});
