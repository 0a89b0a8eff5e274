import type { Page } from '@playwright/test';
import { dramas, shortVideos } from '../../../service/content';
import { expect } from '../../../tests/support/client';
import type { Finger } from '../../../tests/support/finger';
import type { ServiceDoor } from '../../../tests/support/service_door';
import { bench } from '../bench';
import type { Bare } from './bare';
import type { Client } from './client';

declare global {
  interface Window {
    bare: Bare;
    client: Client;
  }
}

const hashes = shortVideos.map((video) => video.hash);

/** The service cuts its films when they are first asked for; that is not what is measured. */
async function cutFilms({ address }: ServiceDoor, hashes: readonly string[]): Promise<void> {
  for (const hash of hashes) for (const part of [0, 1]) await fetch(`${address}/video/${hash}/${part}.m4s`);
}

interface Pages {
  service: ServiceDoor;
  openPage(file: string): Promise<Page>;
}

/** The client, and a bare page that plays the playlists which the client has saved. */
async function openPages({ service, openPage }: Pages) {
  await cutFilms(service, hashes);
  const client = await openPage('video/client.html');
  await client.evaluate(() => window.client.warmUp());
  const bare = await openPage('video/bare.html');
  const session = await bare.context().newCDPSession(bare);
  await session.send('Network.setCacheDisabled', { cacheDisabled: true });
  const origin = new URL(client.url()).origin;
  return {
    client,
    /** Each answers for a video that it has not seen. */
    async openBare(hash: string): Promise<number> {
      const path = await client.evaluate((hash) => window.client.pathOf(hash), hash);
      const playlist = await (await client.request.get(`${origin}/_host/file${path}`)).text();
      const address = `data:application/vnd.apple.mpegurl;base64,${Buffer.from(playlist).toString('base64')}`;
      await bare.bringToFront();
      return bare.evaluate((address) => window.bare.openVideo(address), address);
    },
    async openVideo(hash: string): Promise<number> {
      await client.bringToFront();
      return client.evaluate((hash) => window.client.openVideo(hash), hash);
    },
    async swipeTo(hash: string): Promise<number> {
      await client.bringToFront();
      await client.evaluate((hash) => window.client.prepareNext(hash), hash);
      return client.evaluate(() => window.client.swipe());
    },
  };
}

bench('opening a video to its first frame', async ({ service, openPage, compare }) => {
  const { openBare, openVideo } = await openPages({ service, openPage });
  let [bare, own] = [0, hashes.length];
  await compare({ baseline: () => openBare(hashes[bare++]!), subject: () => openVideo(hashes[--own]!) });
});

for (const [name, delay] of [
  ['swiping to the next short video to its first frame', 0],
  ['the same swipe with 300 ms round trips to the service', 300],
] as const) {
  bench(name, async ({ service, openPage, compare }) => {
    const { openBare, openVideo, swipeTo } = await openPages({ service, openPage });
    await openVideo(hashes.at(-1)!);
    let [bare, own] = [0, hashes.length - 1];
    await compare({
      baseline: () => openBare(hashes[bare++]!),
      async subject() {
        if (delay) for (const path of ['/m3/*', '/video/*']) await service.rule({ path, delay });
        const took = await swipeTo(hashes[--own]!);
        await service.clearRules();
        return took;
      },
    });
  });
}

/** All of it may be watched. */
const free = dramas.find(({ episodes }) => episodes.length > 20 && episodes.every(({ price }) => price === 0))!;

/** In the client as people have it: milliseconds from the moment that the finger is lifted until the picture moves. */
async function swipeOn(page: Page, finger: Finger): Promise<number> {
  const moves = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const chosen = () => document.querySelector('[data-entry]:not([inert]) [data-chosen] article');
        const before = chosen();
        addEventListener(
          'touchend',
          async () => {
            const lifted = performance.now();
            let first: number | undefined;
            for (;;) {
              await new Promise(requestAnimationFrame);
              const film = chosen() !== before && chosen()?.querySelector('video');
              if (!film) continue;
              first ??= film.currentTime;
              if (film.currentTime > first) return resolve(performance.now() - lifted);
            }
          },
          { once: true, capture: true },
        );
      }),
  );
  await finger.drag([180, 620], [184, 260], 6);
  return moves;
}

for (const [name, delay] of [
  ['the next episode of a drama, from the lifted finger to the moving picture', 0],
  ['the same episode with 300 ms round trips to the service', 300],
] as const) {
  bench(name, async ({ client, page, phone, finger, service, openPage, compare }) => {
    await cutFilms(
      service,
      free.episodes.map(({ hash }) => hash),
    );
    const { openBare } = await openPages({ service, openPage });
    await client.open(page);
    await page.getByTestId('home').waitFor();
    if (delay) for (const path of ['/ai_drama/*', '/m3/*', '/video/*']) await service.rule({ path, delay });
    await phone.open('/ai_drama/player', { dramaId: free.id });
    let bare = 0;
    await compare({
      async baseline() {
        await service.clearRules();
        return openBare(hashes[bare++]!);
      },
      async subject() {
        await page.bringToFront();
        if (delay) for (const path of ['/ai_drama/*', '/m3/*', '/video/*']) await service.rule({ path, delay });
        // Somebody looks at each episode for a moment.
        await expect
          .poll(() => page.locator('[data-chosen] video').evaluate((film: HTMLVideoElement) => film.currentTime))
          .toBeGreaterThan(2);
        return swipeOn(page, finger);
      },
    });
  });
}
