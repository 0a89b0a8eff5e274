/*
 * Opens each dialog that the page puts on window.dialogs, once at 360 by 640 and once at 640 by
 * 360. Size problems are gathered under the dialog's name and compared at the end, so one run
 * reports them all.
 */
import { checkSizes } from '../support/size_check';
import { expect, test } from './kit';

for (const [way, width, height] of [
  ['stands', 360, 640],
  ['lies', 640, 360],
] as const)
  test(`dialogs and sheets with much in them can be read and answered on a phone that ${way}`, async ({
    page,
    open,
  }) => {
    await page.setViewportSize({ width, height });
    const problems: string[] = [];
    await open('full_dialogs');
    const names = await page.evaluate(() => Object.keys(window.dialogs!));
    expect(names.length).toBeGreaterThan(15);
    for (const name of names) {
      // With void nothing is returned, so evaluate does not wait for a promise that settles only
      // when the dialog is answered.
      await page.evaluate((name) => void window.dialogs![name]!(), name);
      const dialog = page.getByRole('dialog');
      await expect(dialog).toBeVisible();
      for (const problem of await checkSizes(page)) problems.push(`${name}: ${problem}`);
      // Not all of them can be left by going back.
      await page.reload();
      await open('full_dialogs');
    }
    expect(problems).toEqual([]);
  });
