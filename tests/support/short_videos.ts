import type { Locator, Page } from '@playwright/test';
import { test as base, expect } from './client';
import type { Finger } from './finger';
import { openTab, Tab } from './home_tab';

export { expect };

/** The feed of short videos in a person's hand. */
export class Feed {
  /** The video that is on. */
  readonly video: Locator;

  constructor(
    private readonly page: Page,
    private readonly finger: Finger,
  ) {
    this.video = page.locator('[data-entry][data-current] [data-chosen] article').filter({ visible: true });
  }

  async open(): Promise<void> {
    // Whoever has just signed in sees one home leave while the next one comes.
    const home = this.page.locator('[data-entry][data-current]');
    await openTab(home, Tab.shortVideo);
    await this.plays();
  }

  async title(): Promise<string> {
    return (await this.video.getAttribute('aria-label')) ?? '';
  }

  /** Moves on by one video, and waits until that one is on. */
  async swipe(way: 'up' | 'down' = 'up'): Promise<string> {
    const before = await this.title();
    const [from, to] = way === 'up' ? [620, 260] : [260, 620];
    await this.finger.drag([180, from], [184, to], 4);
    await expect(this.video).not.toHaveAttribute('aria-label', before);
    return this.title();
  }

  button(name: string): Locator {
    return this.video.getByRole('button', { name, exact: true });
  }

  film(): Promise<{ paused: boolean; time: number; muted: boolean } | undefined> {
    return this.video.evaluate((article) => {
      const film = article.querySelector('video');
      return film ? { paused: film.paused, time: film.currentTime, muted: film.muted } : undefined;
    });
  }

  /** The picture moves on from where it is now. */
  async plays(): Promise<void> {
    await expect(this.video).toBeVisible();
    let last = Number.POSITIVE_INFINITY;
    await expect
      .poll(
        async () => {
          const { time = 0, paused = true } = (await this.film()) ?? {};
          const moved = !paused && time > last;
          last = time;
          return moved;
        },
        { timeout: 15_000, intervals: [60, 120, 250] },
      )
      .toBe(true);
  }

  /** Milliseconds until the video that has just come plays; none for an advertisement that is a picture. */
  waitForFilm(): Promise<number> {
    return this.video.evaluate(async (article) => {
      const came = performance.now();
      for (;;) {
        const film = article.querySelector('video');
        const isPicture = !film && article.dataset.testid === 'feed_ad';
        if (isPicture || (film && !film.paused && film.currentTime > 0)) return performance.now() - came;
        await new Promise(requestAnimationFrame);
      }
    });
  }

  /** Where the film stands still. */
  async stopped(): Promise<number> {
    await expect.poll(async () => (await this.film())?.paused).toBe(true);
    return (await this.film())!.time;
  }
}

export const test = base.extend<{ feed: Feed }>({
  feed: ({ page, finger }, use) => use(new Feed(page, finger)),
});
