import { resolve } from 'node:path';
import { test as base, Client, expect } from '../support/client';

export { expect };

interface Fixtures {
  /** Opens one page of the kit, such as "pictures". */
  open: (name: string) => Promise<void>;
}

/** The client's parts on pages of their own, in place of the client. */
export const test = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from the pattern.
  client: async ({}, use) => {
    const client = await Client.start({}, '--page', resolve('dist/kit'));
    await use(client);
    await client.close();
  },
  open: ({ client, page }, use) =>
    use(async (name) => {
      await client.open(page);
      await page.waitForURL(/\/$/);
      await page.locator('[data-entry="contents"]').waitFor();
      await page.evaluate((name) => {
        location.hash = name;
      }, name);
      await page.locator(`[data-entry="${name}"]`).waitFor();
      await expect(page.locator('[data-entry]')).toHaveCount(1);
    }),
});
