/*
 * Checks the lists of a category and of a topic: what they ask the service for, how the cards are
 * laid out, and what remains when an answer fails. The pages are opened through the kit, and the
 * recorded requests show the parameters sent.
 */
import { expect, test } from './kit';

test('a category opens with what it showed last, also when the service refuses', async ({ page, open, service }) => {
  await open('category');
  const cards = page.getByRole('article');
  await expect(cards.first()).toBeVisible();
  expect((await service.requests('/video/list'))[0]!.params).toEqual({ category: 1 });
  // Every seventh is large, and short videos follow the card with the twelfth.
  const width = async (at: number) => (await cards.nth(at).boundingBox())!.width;
  // Indexes count from zero, so 6 is the seventh card, compared with its smaller neighbour.
  expect(await width(6)).toBeGreaterThan(2 * (await width(5)));
  await page.mouse.move(200, 600);
  await page.mouse.wheel(0, 1500);
  await expect(page.getByText('精彩小视频')).toBeVisible();

  await service.rule({ path: '/video/list', code: -1, error: '服务繁忙' });
  await open('category');
  // The service now refuses the list, so these cards must come from what was kept at the first
  // opening.
  await expect(cards.first()).toBeVisible();
});

test('the topic of a channel is listed to its end, also by one of its tags', async ({ page, open, service }) => {
  await open('topic');
  const cards = page.getByRole('article');
  await expect(cards.first()).toBeVisible();
  await page.getByRole('button', { name: '雪山', exact: true }).tap();
  await expect(page.getByText('暂无更多数据')).toBeAttached();
  const asked = (await service.requests('/topic/video')).map(({ params }) => params);
  expect(asked[0]).toEqual({ topic: 2 });
  expect(asked).toContainEqual({ topic: 2, tag: '雪山' });
  await expect(cards).toHaveCount(3);
});
