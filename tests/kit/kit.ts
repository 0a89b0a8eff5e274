import { resolve } from 'node:path';
import type { CDPSession, Page } from '@playwright/test';
import { test as base, Client, expect } from '../support/client';

export { expect };

interface Fixtures {
  /** Opens one page of the kit, such as "pictures". */
  open: (name: string) => Promise<void>;
  finger: Finger;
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
  finger: async ({ page }, use) => use(new Finger(await page.context().newCDPSession(page), page)),
});

type Point = [x: number, y: number];

/** Fingers on the glass, moving at the speed of fingers. */
export class Finger {
  constructor(
    private readonly session: CDPSession,
    private readonly page: Page,
  ) {}

  /** One finger from here to there. */
  drag(from: Point, to: Point, steps = 14): Promise<void> {
    return this.move([from], [to], steps);
  }

  async move(from: Point[], to: Point[], steps = 14): Promise<void> {
    await this.touch('touchStart', from);
    for (let step = 1; step <= steps; step++) {
      const part = step / steps;
      await this.page.evaluate(() => new Promise(requestAnimationFrame));
      await this.touch(
        'touchMove',
        from.map(([x, y], at) => [x + (to[at]![0] - x) * part, y + (to[at]![1] - y) * part]),
      );
    }
    await this.touch('touchEnd', []);
  }

  private async touch(type: 'touchStart' | 'touchMove' | 'touchEnd', points: Point[]): Promise<void> {
    await this.session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    });
  }
}
