/*
 * Checks that tabs and their panels change together under a finger, a tap and a mouse. The
 * property --t on a tab gives its share of the selection from 0 to 1, and the first card of a
 * panel prints a percentage that is compared alongside.
 */
import { expect, test } from './kit';

test('tabs follow the finger, keep their place and leave sideways rows alone', async ({ page, open, finger }) => {
  await open('tabs');
  const chips = page.getByRole('tablist').first();
  const chosen = chips.getByRole('tab', { selected: true });
  const share = (name: string) =>
    chips.getByRole('tab', { name }).evaluate((tab) => Number(tab.style.getPropertyValue('--t')));
  await expect(page.getByTestId('推荐1')).toHaveText('推荐1 100%');
  await expect(page.getByTestId('热榜1')).toHaveCount(0);

  await page.getByTestId('推荐列表').evaluate((list) => list.scrollTo(0, 150));
  const shares: Promise<number>[] = [];
  // The share is sampled every 30 ms during the drag, and the promises are collected without
  // waiting so that the finger is not held up. More than two values strictly between 0 and 1 show
  // a gradual change, not a jump.
  const watching = setInterval(() => shares.push(share('热榜')), 30);
  await finger.drag([340, 600], [60, 600], 20);
  clearInterval(watching);
  await expect(chosen).toHaveText('热榜');
  await expect.poll(() => share('热榜')).toBe(1);
  expect((await Promise.all(shares)).filter((part) => part > 0 && part < 1).length).toBeGreaterThan(2);
  await expect(page.getByTestId('热榜1')).toHaveText('热榜1 100%');
  await expect(page.getByTestId('推荐1')).toHaveText('推荐1 0%');

  // A touch would only stop the row while it still rolls.
  const rests = page
    .locator('[role="tabpanel"]:not([inert]) [data-no-swipe]')
    .evaluate((row) => new Promise<void>((done) => row.addEventListener('scrollend', () => done(), { once: true })));
  // The listener for the end of scrolling was sent off before this drag and is awaited after it,
  // so a short roll cannot be missed.
  await finger.drag([340, 240], [60, 240]);
  await rests;
  await expect(chosen).toHaveText('热榜');

  await chips.getByRole('tab', { name: '推荐' }).tap();
  await expect(page.getByTestId('推荐1')).not.toHaveText('推荐1 0%');
  // The list was scrolled to 150 before the tabs changed, and must still be there.
  expect(await page.getByTestId('推荐列表').evaluate((list) => list.scrollTop)).toBe(150);

  await chips.getByRole('tab', { name: '科技' }).tap();
  await expect(page.getByTestId('科技1')).toHaveText('科技1 100%');
  await expect(page.getByTestId('旅行1')).toHaveCount(0);

  // A mouse gives a button the focus as it goes down, and drags from there all the same.
  const button = page.getByRole('button', { name: '科技按钮' });
  await button.scrollIntoViewIfNeeded();
  const { x, y } = (await button.boundingBox())!;
  await page.mouse.move(x + 60, y + 30);
  await page.mouse.down();
  // Twelve steps give the page a series of moves to follow, where a single leap would give it one.
  await page.mouse.move(x + 340, y + 30, { steps: 12 });
  await page.mouse.up();
  await expect(chosen).toHaveText('美食');
});
