/*
 * Weighs the scripts that the client asks for before its home appears. The page marks the moment
 * when the home is in the document, its resource timings tell which scripts had started by then,
 * and the bodies caught on the way are compressed and added up in kilobytes.
 */
import { gzipSync } from 'node:zlib';
import { expect } from '@playwright/test';
import { bench } from './bench';

bench('script loaded before the home shell shows', async ({ client, page, weigh }) => {
  const scripts = new Map<string, Promise<Buffer>>();
  page.on('response', (response) => {
    // The body is asked for at once but awaited later; the listener has to stand before the client
    // opens.
    if (response.request().resourceType() === 'script') scripts.set(response.url(), response.body());
  });
  await page.addInitScript(() => {
    const look = () => {
      if (!document.querySelector('[data-testid="home"]')) return requestAnimationFrame(look);
      performance.mark('home');
    };
    look();
  });
  await client.open(page);
  await expect(page.getByTestId('home')).toBeVisible();
  await page.waitForLoadState('networkidle');
  const asked = await page.evaluate(() => {
    const shown = performance.getEntriesByName('home')[0]!.startTime;
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    return files.filter(({ name, startTime }) => /\.js$/.test(name) && startTime < shown).map(({ name }) => name);
  });
  const bodies = await Promise.all(asked.map((name) => scripts.get(name)!));
  // Each script is compressed by itself, as separate files would travel.
  weigh(bodies.reduce((sum, script) => sum + gzipSync(script).length, 0) / 1024);
});
