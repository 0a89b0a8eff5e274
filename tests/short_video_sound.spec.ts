import { shortVideos } from '../service/content';
import { findBrowser } from '../tools/setup.mjs';
import { expect, test } from './support/short_videos';

// As engines are by default: no sound before somebody has touched the page.
test.use({
  launchOptions: { executablePath: findBrowser(), args: ['--autoplay-policy=document-user-activation-required'] },
});

test('a film begins in silence where the engine wants it so, and sounds from the first touch on', async ({
  client,
  page,
  finger,
  feed,
}) => {
  // What a test asks of a page counts as a touch, so the page tells by itself.
  await page.addInitScript((hash) => {
    let isOpened = false;
    const look = () => {
      if (!isOpened && document.querySelector('[data-testid="home"]')) {
        isOpened = true;
        window.phone!.open('/shortvideo_player', hash);
      }
      if (document.body?.textContent.includes('点按打开声音')) console.log('silent');
      else setTimeout(look, 50);
    };
    look();
  }, shortVideos[0]!.hash);
  const silent = page.waitForEvent('console', (message) => message.text() === 'silent');
  await client.open(page);
  await silent;
  await finger.drag([180, 600], [180, 240], 4);
  await feed.plays();
  expect((await feed.film())!.muted).toBe(false);
  await expect(page.getByText('点按打开声音')).toHaveCount(0);
});
