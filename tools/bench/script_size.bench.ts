import { gzipSync } from 'node:zlib';
import { expect } from '@playwright/test';
import { bench } from './bench';

bench('script loaded before the home shell shows', async ({ client, page, weigh }) => {
  const scripts: Promise<Buffer>[] = [];
  let shown = false;
  page.on('response', (response) => {
    if (!shown && response.request().resourceType() === 'script') scripts.push(response.body());
  });
  await client.open(page);
  await expect(page.getByTestId('home')).toBeVisible();
  shown = true;
  const sizes = (await Promise.all(scripts)).map((script) => gzipSync(script).length);
  weigh(sizes.reduce((sum, size) => sum + size, 0) / 1024);
});
