/*
 * Drives a simulated phone in a web page and checks its fit in the window, text size, soft
 * keyboard, back gesture, permissions and picture picking. Input comes partly as taps and keys,
 * partly as calls on window.stage or window.phone made inside the page. Results are read back as
 * boxes, field values, the page stack or decoded pictures, and those that settle late are polled.
 * Tests that take the stage as `_` want its setup and not its value.
 */
import { expect, test } from './support/stage';

const screen = { portrait: { width: 393, height: 852 }, landscape: { width: 852, height: 393 } };

test('a wide window shows the phone in its frame, a narrow one is the phone', async ({ page, stage: _ }) => {
  const phone = page.getByTestId('phone-screen');
  // Measures anew at every poll; rounding absorbs the fractions that scaling can leave in a box.
  const size = async () => {
    const { width, height } = (await phone.boundingBox())!;
    return { width: Math.round(width), height: Math.round(height) };
  };
  // A custom property comes back as its text, not as a computed length, so the factor 1px stays
  // readable: the phone is drawn unscaled.
  const dp = () => phone.evaluate((element) => getComputedStyle(element).getPropertyValue('--space-10'));
  await page.setViewportSize({ width: 360, height: 780 });
  await expect.poll(size).toEqual({ width: 360, height: 780 });
  await page.setViewportSize({ width: 1280, height: 950 });
  await expect.poll(size).toEqual(screen.portrait);
  expect(await dp()).toBe('calc(10 * 1px)');

  await page.evaluate(() => window.phone!.rotate());
  await expect.poll(size).toEqual(screen.landscape);
  expect(await dp()).toBe('calc(10 * 1px)');
  // The phone is lying at this moment, so forbidding landscape has to turn it upright.
  await page.evaluate(() => window.stage.phone.allowOrientations(['portrait']));
  await expect.poll(size).toEqual(screen.portrait);

  // A low window shows all of it, smaller.
  await page.setViewportSize({ width: 1280, height: 640 });
  await expect.poll(async () => (await size()).height).toBeLessThan(640);
  // Whoever enlarges the page gets larger words, not the same phone with a larger frame.
  await page.evaluate(() => Object.defineProperty(window, 'outerWidth', { value: 1920, configurable: true }));
  await page.setViewportSize({ width: 1280, height: 660 });
  // Enlarged, the phone keeps its 393 width and takes the full window height of 660 instead of
  // shrinking.
  await expect.poll(size).toEqual({ width: 393, height: 660 });
  // Outer and inner width will both be 852, a ratio of 1, so the next step is not taken for zoom.
  await page.evaluate(() => Object.defineProperty(window, 'outerWidth', { value: 852 }));
  // A phone that lies has no room for a frame: pages stand upright in its middle.
  await page.setViewportSize(screen.landscape);
  await expect.poll(size).toEqual({ width: 393, height: 393 });
});

test('whoever has the browser write larger gets larger words in the same window', async ({ page, stage: _ }) => {
  const boxes = async () => {
    const [phone, field] = [page.getByTestId('phone-screen'), page.getByPlaceholder('说点什么')];
    return { width: (await phone.boundingBox())!.width, field: (await field.boundingBox())!.height };
  };
  await expect.poll(boxes).toEqual({ width: 393, field: 50 });
  const session = await page.context().newCDPSession(page);
  // The usual standard size is 16, so 19 should grow the 50 pixel field to 50 * 19 / 16 = 59.375.
  // The 1 in closeTo counts digits, which allows a difference below 0.05.
  await session.send('Page.setFontSizes', { fontSizes: { standard: 19 } });
  await page.reload();
  await expect.poll(boxes).toEqual({ width: expect.closeTo(393, 1), field: expect.closeTo((50 * 19) / 16, 1) });
});

test('the keyboard comes with the focus, types, and moves nothing under a finger', async ({ page, stage: _ }) => {
  const field = page.getByPlaceholder('说点什么');
  const keyboard = page.getByTestId('soft-keyboard');
  await expect(keyboard).toBeHidden();
  await field.tap();
  await expect(keyboard).toBeVisible();
  // The field is 50 high, so its lower edge must end at 552 or above, clear of the lowest 300
  // pixels of the 852 high screen.
  await expect.poll(async () => (await field.boundingBox())!.y + 50).toBeLessThanOrEqual(852 - 300);
  for (const key of ['h', 'i', '空格']) await page.locator(`[data-key="${key}"]`).tap();
  // insertText sends input without key events; the tapped keys have already left 'hi ' in the
  // field.
  await page.keyboard.insertText('云帆');
  await expect(field).toHaveValue('hi 云帆');

  // The emoji panel: the keyboard goes, the focus stays.
  await page.evaluate(() => window.stage.phone.hideKeyboard());
  await expect(keyboard).toBeHidden();
  await expect(field).toBeFocused();
  // The field still has the focus, so no new focus event comes; the tap itself must bring the
  // keyboard back.
  await field.tap();
  await expect(keyboard).toBeVisible();

  const { x, y } = (await page.getByRole('region', { name: 'upper' }).boundingBox())!;
  await page.mouse.move(x + 50, y + 50);
  // The press is held: focus goes at once, but the keyboard waits for the release, so the layout
  // does not shift under the finger.
  await page.mouse.down();
  await expect(field).not.toBeFocused();
  await expect(keyboard).toBeVisible();
  await page.mouse.up();
  await expect(keyboard).toBeHidden();
});

test('the browser’s back button and Escape are the back gesture', async ({ page, stage: _ }) => {
  const address = page.url();
  const names = () => page.evaluate(() => window.stage.navigator.stack.map((entry) => entry.name));
  const open = () =>
    page.evaluate(() => {
      // The guard answers false for 二 alone, so going back closes 四 and 三 and then stops there.
      for (const name of ['一', '二', '三', '四'])
        window.stage.navigator.open({ kind: 'page', name, view: () => null }).backGuard = () => name !== '二';
    });
  await open();
  await page.getByRole('region', { name: 'upper' }).tap();
  await page.goBack();
  await expect.poll(names).toEqual(['一', '二', '三']);
  await page.keyboard.press('Escape');
  await expect.poll(names).toEqual(['一', '二']);
  // Both ways back meet the guard of 二, and the stack must stay as it was.
  await page.goBack();
  await page.keyboard.press('Escape');
  expect(await names()).toEqual(['一', '二']);

  // Reloading loses the opened pages, so they are opened again; one step back must then close one
  // page and leave the address alone.
  await page.reload();
  await page.waitForFunction(() => window.stage);
  await open();
  await page.goBack();
  await expect.poll(names).toEqual(['一', '二', '三']);
  expect(page.url()).toBe(address);
});

test('the phone asks once for a permission, and its settings change the answer', async ({ page, stage }) => {
  const ask = () => page.evaluate(() => window.stage.phone.permission('camera'));
  // Not awaited yet: the promise settles when the question is answered, so waiting here would
  // block the tap that answers it.
  const first = ask();
  await expect(page.getByRole('button', { name: '允许' })).toBeVisible();
  // The second tap of a double one lands beside the question, and is no answer.
  await page.touchscreen.tap(20, 80);
  await page.getByRole('button', { name: '允许' }).tap();
  expect(await first).toBe('granted');
  // The answer must be stored before the reload, or there might be nothing to restore.
  await expect.poll(stage.kept).toContain('camera');
  await page.reload();
  // Right after a reload the stage may not exist yet, hence the optional access; the wait ends
  // once the stored camera answer is loaded.
  await page.waitForFunction(() => window.stage?.phone.permissions.value.camera);
  // Nobody taps this time, so the call can finish only if no question is shown.
  expect(await ask()).toBe('granted');

  await page.evaluate(() => window.stage.phone.openSettings());
  await page.getByRole('switch', { name: '相机' }).tap();
  await page.getByRole('button', { name: '返回' }).tap();
  expect(await ask()).toBe('permanently_denied');
});

test('pictures come from the computer or the gallery, in the wished size', async ({ page, stage: _ }) => {
  const png = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(900, 600);
    canvas.getContext('2d')!.fillRect(0, 0, 900, 600);
    // Spread into a plain array, since the bytes have to cross from the page to the test as
    // serialised data.
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())];
  });
  const size = (path: string) =>
    page.evaluate(async (path) => {
      const picture = await createImageBitmap(await (await fetch(`/_host/file${path}`)).blob());
      return [picture.width, picture.height];
    }, path);

  // Listening starts before the request, so the chooser event cannot be missed. The tap gives the
  // page the user activation that browsers want before opening a file chooser.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('region', { name: 'upper' }).tap();
  const wished = page.evaluate(() => window.stage.phone.pickPictures({ maxWidth: 512, maxHeight: 512, quality: 75 }));
  await (await chooser).setFiles({ name: '大图.png', mimeType: 'image/png', buffer: Buffer.from(png) });
  const [picked] = await wished;
  expect(picked).toMatchObject({ name: '大图.jpg', type: 'image/jpeg' });
  // The width decides: 512 / 900 is about 0.569, and 600 times that is 341.3, rounded to 341.
  expect(await size(picked!.path)).toEqual([512, 341]);

  // The same picture is saved twice so that first() and last() below are two different entries.
  await page.evaluate((png) => window.stage.phone.saveToGallery(new Uint8Array(png), 'image/png'), png);
  await page.evaluate((png) => window.stage.phone.saveToGallery(new Uint8Array(png), 'image/png'), png);
  const inGallery = page.getByRole('region', { name: '相册' }).getByRole('button', { name: /\.png$/ });
  // Without limits the picture keeps its 900 by 600.
  const again = page.evaluate(() => window.stage.phone.pickPictures());
  await inGallery.first().tap();
  const [kept] = await again;
  expect(await size(kept!.path)).toEqual([900, 600]);

  // With only a width given, the height follows: 900 to 300 is a third, so 600 becomes 200.
  const several = page.evaluate(() => window.stage.phone.pickPictures({ many: true, limit: 2, maxWidth: 300 }));
  await inGallery.first().tap();
  await inGallery.last().tap();
  await page.getByRole('button', { name: '完成 (2)' }).tap();
  const both = await several;
  expect(await Promise.all(both.map(({ path }) => size(path)))).toEqual([
    [300, 200],
    [300, 200],
  ]);
  // Three picks of equal pictures must give three paths, so no pick reuses the file of another.
  expect(new Set([kept, ...both].map((one) => one!.path)).size).toBe(3);
});
