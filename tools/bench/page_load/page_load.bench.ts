import type { Page } from '@playwright/test';
import { bench } from '../bench';

/** From the start of the navigation until the element stands in the page and has been drawn. */
async function load(page: Page): Promise<number> {
  // A page behind another one may draw only once a second.
  await page.bringToFront();
  await page.reload({ waitUntil: 'commit' });
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = () => {
          if (!document.querySelector('[data-testid="home"]')) return requestAnimationFrame(look);
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now())));
        };
        look();
      }),
  );
}

bench('page load to the home shell', async ({ client, page, openPage, compare }) => {
  const bare = await openPage('page_load/bare.html');
  await client.open(page);
  await page.waitForURL((url) => url.pathname === '/');
  await compare({ baseline: () => load(bare), subject: () => load(page), turns: 45 });
});
