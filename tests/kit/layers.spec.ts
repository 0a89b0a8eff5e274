/*
 * Touches a page, a dialog and a sheet twice within a moment and checks that the second touch
 * neither closes what the first opened nor opens again what it closed. The number of layers shows
 * the state, and the page's running count shows how often it got there.
 */
import { expect, test } from './kit';

for (const kind of ['page', 'dialog', 'sheet'])
  test(`of a double touch that opens or closes a ${kind} only the first counts`, { tag: '@alone' }, async ({
    page,
    open,
    finger,
  }) => {
    await open('layers');
    await page.getByText(`next a ${kind}`).tap();
    const layer = page.locator(`[data-entry="a ${kind}"]`);
    // What a touch opens or closes has its glass within two frames; the next touch is made when everything rests.
    const rest = async () => {
      for (let frame = 0; frame < 2; frame++) await page.evaluate(() => new Promise(requestAnimationFrame));
      await finger.rest();
    };
    // Goes up once per gap: 1 after 60 ms, 2 after 150 ms, 3 after 250 ms. A needless opening
    // would put the page's own number ahead of it.
    let opened = 0;
    for (const apart of [60, 150, 250]) {
      await finger.touchTwice([196, 400], apart);
      await rest();
      await expect(layer, `opened with ${apart} ms`).toHaveCount(1);
      await finger.touchTwice([196, 400], apart);
      await rest();
      await expect(layer, `closed with ${apart} ms`).toHaveCount(0);
      await expect(page.getByText(`opened ${++opened}`)).toBeVisible();
    }
  });

test('a touch elsewhere counts as soon as something has closed', async ({ page, open, finger }) => {
  await open('layers');
  await page.getByText('next a sheet').tap();
  await finger.touch([196, 200]);
  await expect(page.locator('[data-entry="a sheet"]')).toHaveCSS('opacity', '1');
  await finger.rest();
  await finger.touch([196, 200]);
  // Follows the closing touch with no rest between them; "opened 2" shows that it was not
  // swallowed.
  await finger.touch([196, 600]);
  await expect(page.getByText('opened 2')).toBeVisible();
});
