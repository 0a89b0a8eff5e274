import type { Locator } from '@playwright/test';
import { dramas, longVideos } from '../service/content';
import { expect, test } from './support/client';
import { openTab, Tab } from './support/home_tab';

test.use({ viewport: { width: 852, height: 393 } });

const bottomOf = async (element: Locator) => {
  const { y, height } = (await element.boundingBox())!;
  return y + height;
};

test('a phone that lies keeps every button of a film apart, and its comments in sight', async ({
  client,
  page,
  phone,
}) => {
  await client.openHome(page);
  await openTab(page, Tab.shortVideo);
  const shorts = page.locator(`[data-tab-page="${Tab.shortVideo}"]`);
  const author = shorts
    .getByRole('button', { name: /的主页$/ })
    .filter({ visible: true })
    .first();
  await expect(author).toBeVisible();
  const search = await bottomOf(shorts.getByRole('button', { name: '搜索' }));
  await expect.poll(async () => (await author.boundingBox())!.y).toBeGreaterThan(search);

  await phone.open('/ai_drama/player', { dramaId: dramas[0]!.id });
  const maker = page.getByTestId('ai_drama_side_poster');
  await expect(maker).toBeVisible();
  const speed = await bottomOf(page.getByRole('button', { name: '播放倍率' }));
  await expect.poll(async () => (await maker.boundingBox())!.y).toBeGreaterThan(speed);

  await phone.open('/longvideo_player', { video_hash: longVideos[0]!.hash });
  const film = page.getByTestId('long_video_page');
  await film.getByRole('button', { name: /评论/ }).tap();
  await expect(page.getByTestId('comment_modal_list').getByRole('article').nth(2)).toBeInViewport({ ratio: 1 });
});
