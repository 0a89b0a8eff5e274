import { expect, test } from './support/client';
import { UnwatchedPage } from './support/unwatched_page';

/** True once the short videos are there; until then it goes to them. */
function opensFeed(): boolean {
  const tabs = [...document.querySelectorAll<HTMLElement>('nav button')];
  tabs.find((tab) => tab.textContent?.includes('短视频'))?.click();
  return document.querySelector('[data-chosen] video') !== null;
}

/** Goes on to the next video as soon as one plays. */
async function watch(count: number): Promise<void> {
  const chosen = () => document.querySelector('[data-chosen] article');
  const isOn = (film: HTMLVideoElement | null | undefined) => film && !film.paused && film.currentTime > 0;
  for (let seen = 0; seen < count; seen++) {
    const before = chosen();
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true }));
    // Some advertisements are pictures.
    const end = performance.now() + 3_000;
    while (chosen() === before || (!isOn(chosen()?.querySelector('video')) && performance.now() < end))
      await new Promise(requestAnimationFrame);
  }
}

test('two hundred short videos later the page needs no more memory', { tag: '@alone' }, async ({ client, browser }) => {
  test.skip(process.platform !== 'linux', 'other systems do not tell the memory of a process in a file');
  test.setTimeout(300_000);
  const page = await UnwatchedPage.open(browser, client.address);
  // The address leads on to the client by itself, which ends what runs in the page.
  await expect.poll(() => page.run(opensFeed, null).catch(() => false)).toBe(true);
  await page.run(watch, 40);
  const before = await page.memory();
  await page.run(watch, 200);
  // The browser clears some away only seconds later; one film that stays would take a megabyte each time.
  expect((await page.memory()) - before).toBeLessThan(20);
});
