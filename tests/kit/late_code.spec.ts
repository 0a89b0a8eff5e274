/*
 * Opens one page and waits for its late text.
 */
import { expect, test } from './kit';

test('a page shows up when its code came after its place was drawn', async ({ page, open }) => {
  await open('late_code');
  await expect(page.getByText('已经到了')).toBeVisible();
});
