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
    // However late a touch is heard, the next one is made when everything rests.
    const rest = async () => {
      await page.waitForTimeout(400);
      await expect(page.getByTestId('glass').filter({ visible: true })).toHaveCount(0);
    };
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
