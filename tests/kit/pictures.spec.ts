/*
 * Drives the picture pages of the test kit and checks what is seen against what the service was
 * asked for. Two locators carry the first tests: one finds the images of the big list, the other
 * counts those marked as shown, and that count is polled because pictures arrive in their own
 * time. The early tests build up a state step by step (loaded, memory cleared, host restarted,
 * files damaged, service gone), so their order of calls is part of what they prove. The later ones
 * look at error views, files of the phone and the gestures of the gallery.
 */
import { readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { longestTask } from '../support/longest_task';
import { limitHere } from '../support/machine';
import { expect, test } from './kit';

const pictures = (page: Page) => page.getByTestId('many').locator('img');
const shown = (page: Page) => page.getByTestId('many').locator('[data-shown]').count();

/** Scrolls to the end or back as a person does, and waits until what is in sight has come. */
async function scroll(page: Page, by: number): Promise<void> {
  const { width, height } = page.viewportSize()!;
  // Wheel events go to whatever lies under the mouse, so it is put in the middle of the screen
  // first.
  await page.mouse.move(width / 2, height / 2);
  // Only the size of a step counts towards the way, its sign gives the direction. With 150 or -150
  // the loop turns 134 times, the last time at 133 × 150 = 19,950.
  for (let way = 0; way < 20_000; way += Math.abs(by)) {
    await page.mouse.wheel(0, by);
    // Waiting for a frame after each turn makes the page draw the places in between instead of
    // leaping over them.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
}

test('two hundred protected pictures: each is fetched once, nothing jumps, no task takes long', {
  tag: '@alone',
}, async ({ page, open, service, phone, browser }) => {
  test.slow();
  await open('many_pictures');
  await expect(pictures(page)).toHaveCount(200);
  await expect.poll(() => shown(page)).toBeGreaterThan(8);
  // The observer has to stand before the first scroll, as it is not asked for earlier entries. Its
  // array hangs on window because a later evaluate shares no variables with this one.
  await page.evaluate(() => {
    const jumps: number[] = [];
    Object.assign(window, { jumps });
    new PerformanceObserver((list) => {
      // The general entry type knows no value, hence the cast; the number is the size of the
      // shift.
      for (const entry of list.getEntries()) jumps.push((entry as unknown as { value: number }).value);
    }).observe({ type: 'layout-shift' });
  });
  const longest = await longestTask(browser, page, () => scroll(page, 150));
  // By now most pictures are out of sight again, so reaching 200 also means that a picture stays
  // shown after it has been scrolled past.
  await expect.poll(() => shown(page)).toBe(200);

  // A slow phone takes four times as long.
  expect(longest * 4).toBeLessThan(limitHere(50));
  expect(await page.evaluate(() => (window as unknown as { jumps: number[] }).jumps)).toEqual([]);
  const asked = async () => (await service.requests()).map(({ path }) => path).filter((path) => path.endsWith('.f1d'));
  // The two counts belong together: 200 requests with one picture asked for twice and another left
  // out would pass here, but give only 199 different paths below.
  expect((await asked()).length).toBe(200);
  expect(new Set(await asked()).size).toBe(200);

  await phone.memoryPressure();
  // Falling below 30 proves that pictures were really let go. Only then does the way back say
  // something: all 200 are shown again while the number of requests stays at 200, so none came
  // from the service a second time.
  await expect.poll(() => shown(page)).toBeLessThan(30);
  await scroll(page, -150);
  await expect.poll(() => shown(page)).toBe(200);
  expect((await asked()).length).toBe(200);
});

test('pictures stay after a crash and without the service; damaged files are fetched anew', async ({
  page,
  open,
  client,
  service,
}) => {
  await open('many_pictures');
  await expect.poll(() => shown(page)).toBeGreaterThan(8);
  await client.stopHost();
  await client.startHost();
  await service.clearRequests();

  await open('many_pictures');
  await expect.poll(() => shown(page)).toBeGreaterThan(8);
  const place = join(client.data, 'temporary/pictures');
  // Every stored file is overwritten while the service still runs, so the opening after the
  // restart can replace what is damaged.
  for (const name of readdirSync(place)) writeFileSync(join(place, name), 'no picture');
  await client.stopHost();
  await client.startHost();
  await open('many_pictures');
  await expect.poll(() => shown(page)).toBeGreaterThan(8);

  // With the service stopped, more than eight pictures can come only from what the client kept,
  // which by now has to be the copies fetched after the damage.
  await client.stopService();
  await open('many_pictures');
  await expect.poll(() => shown(page)).toBeGreaterThan(8);
});

test('pictures that an outage has cost come by themselves when it is over', async ({ page, open, service }) => {
  // Both paths are cut, otherwise the pictures could still come by the other one.
  for (const path of ['/data/*', '/backup/*']) await service.rule({ path, cut: true });
  await open('many_pictures');
  const asked = async () => (await service.requests()).filter(({ path }) => path.startsWith('/data/')).length;
  // Waiting for the attempts first gives the zero below its meaning; before any request it would
  // be zero as well.
  await expect.poll(asked).toBeGreaterThan(8);
  expect(await shown(page)).toBe(0);
  // Nothing is reloaded or touched after this, so the pictures have to be asked for again without
  // help.
  await service.clearRules();
  await expect.poll(() => shown(page)).toBeGreaterThan(8);
});

test('what is no picture shows its error view, and what has none its built-in one', async ({ page, open }) => {
  await open('pictures');
  for (const name of ['没有的图', '不是图片', '危险地址'])
    await expect(page.getByRole('img', { name, exact: true }).locator('svg')).toBeVisible();
  await expect(page.getByRole('img', { name: '封面' })).toBeVisible();
  await expect(page.getByRole('img', { name: '内置头像' }).last()).toHaveAttribute('src', /images\/avatar\/4\.jpg/);
});

test('pictures and films of the phone are shown from their files', async ({ page, open }) => {
  await open('pictures');
  for (const name of ['手机里的图', '手机里的头像']) await expect(page.getByRole('img', { name })).toBeInViewport();
  await expect(page.getByRole('img', { name: '已删除的图' }).locator('svg')).toBeVisible();
  const still = page.getByTestId('film').locator('img');
  // The natural width is 0 until an image has loaded, so polling for 480 waits for the still and
  // checks its size in one go.
  await expect.poll(() => still.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(480);
  await expect(page.getByTestId('no film')).toHaveText('没有画面');
});

test('the gallery is swiped, looked at closely and pulled away', async ({ page, open, finger }) => {
  await open('gallery');
  const gallery = page.getByRole('region', { name: '图片' });
  await page.getByRole('button', { name: '图片 2' }).first().tap();
  await expect(gallery.getByText('2/10')).toBeVisible();
  await finger.drag([320, 400], [40, 400]);
  await expect(gallery.getByText('3/10')).toBeVisible();

  // The bounding box includes transforms, so its width tells how far the picture is enlarged.
  const width = async () => (await gallery.getByRole('img', { name: '第 3 张，共 10 张' }).boundingBox())!.width;
  await expect.poll(width).toBeCloseTo(393, 0);
  await page.touchscreen.tap(200, 400);
  await page.touchscreen.tap(200, 400);
  await expect.poll(width).toBeGreaterThan(1000);
  // The fingers are 280 pixels apart in one position and 40 in the other, a ratio of seven.
  // Pinching together ends at 393 all the same, which shows that the picture does not stay smaller
  // than at rest.
  const apart: [number, number][] = [[60, 400], [340, 400]]; // biome-ignore format: two fingers
  const together: [number, number][] = [[180, 400], [220, 400]]; // biome-ignore format: two fingers
  await finger.move(apart, together);
  await expect.poll(width).toBeCloseTo(393, 0);
  await finger.move(together, apart);
  await expect.poll(width).toBeGreaterThan(1000);
  // Two fingers moving sideways must not count as a swipe, so the number is still the one from
  // before.
  await expect(gallery.getByText('3/10')).toBeVisible();
  await finger.move(apart, together);
  await expect.poll(width).toBeCloseTo(393, 0);

  await finger.drag([200, 300], [200, 600]);
  await expect(gallery).toHaveCount(0);
  await page.getByRole('button', { name: '图片 1' }).first().tap();
  await gallery.getByRole('button', { name: '关闭' }).tap();
  await expect(gallery).toHaveCount(0);
});

test('a long picture is read from its top, as wide as the screen; a small one stays where there is no other', async ({
  page,
  open,
  finger,
  phone,
}) => {
  await open('gallery');
  const picture = page.getByRole('img', { name: '第 1 张，共 1 张' });
  await page.getByRole('button', { name: '长图' }).tap();
  const place = async () => {
    const { x, y, width } = (await picture.boundingBox())!;
    // Rounding something like -0.3 gives -0, which toEqual tells apart from 0; adding 0 turns it
    // into a plain 0.
    return [x, y, width].map((one) => Math.round(one) + 0);
  };
  // The picture must first lie elsewhere, or the double tap below would have nothing to prove.
  await expect.poll(place).not.toEqual([0, 0, 393]);
  await page.touchscreen.tap(200, 500);
  await page.touchscreen.tap(200, 500);
  await expect.poll(place).toEqual([0, 0, 393]);
  await finger.drag([200, 700], [200, 300]);
  // A negative top means that the picture has moved up. The finger goes 400 pixels, and more than
  // 300 of them must arrive, with the left edge still at 0.
  await expect.poll(async () => (await place())[1]).toBeLessThan(-300);
  expect((await place())[0]).toBe(0);
  await phone.back();

  const gallery = page.getByRole('region', { name: '图片' });
  await expect(gallery).toHaveCount(0);
  // The picture still glides, and without the client nobody hears a touch beside it.
  await expect(async () => {
    // The tap is repeated together with the check, since one that nobody heard opens nothing
    // however long one waits.
    await page.getByRole('button', { name: '只有小图' }).tap();
    await expect(gallery).toBeVisible({ timeout: 1000 });
  }).toPass();
  await expect(gallery.locator('[data-shown]')).toHaveCount(1);
  await expect(gallery.getByText('图片加载失败')).toHaveCount(0);
});
