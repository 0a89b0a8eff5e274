import { expect, test } from './kit';

test('the tabs stop under the bar, each list keeps its place, and the page is pulled as one', async ({
  page,
  open,
  finger,
}) => {
  await open('over_picture');
  const tab = (name: string) => page.getByRole('tab', { name });
  const panel = page.locator('[role="tabpanel"]:not([inert])');
  const exact = async () => (await tab('长视频').boundingBox())!.y;
  const place = async () => Math.round(await exact());
  const first = async () => Math.round((await panel.getByRole('article').first().boundingBox())!.y);
  const scroll = (by: number) => finger.wheel(by, [200, 600]);
  await expect(panel.getByRole('article').first()).toBeVisible();
  const whole = await exact();

  // A list that is not scrolled yet begins right under the tabs, whatever the one before has gone through.
  await scroll(900);
  await expect.poll(place).toBe(44);
  const left = await first();
  await finger.drag([340, 600], [60, 600]);
  await expect(tab('短视频')).toHaveAttribute('aria-selected', 'true');
  await expect.poll(first).toBeGreaterThan(80);
  await expect.poll(place).toBe(44);
  await finger.drag([60, 600], [340, 600], 14, async () => {
    // The other list is already seen where it was left.
    const other = page.getByRole('tabpanel').first().getByRole('article').first();
    await expect.poll(async () => Math.round((await other.boundingBox())!.y)).toBe(left);
  });
  await expect.poll(first).toBe(left);

  // Two rows are enough for the tabs to stay.
  await tab('动态').tap();
  await expect(panel.getByRole('article')).toHaveCount(2);
  await expect.poll(place).toBe(44);

  await scroll(-5000);
  await expect.poll(exact).toBe(whole);
  await finger.drag([200, 100], [200, 400]);
  await expect(page.getByRole('status', { name: '刷新中' })).toBeVisible();
  await expect(page.getByRole('status', { name: '刷新中' })).toHaveCount(0);
  await expect.poll(exact).toBe(whole);
  await tab('长视频').tap();
  await expect.poll(exact).toBe(whole);
  await expect.poll(first).toBeGreaterThan(whole);
});
