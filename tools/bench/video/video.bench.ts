/*
 * Times how soon videos play and how fast films download, in the client and on a bare page with
 * hls.js. `openPages` sets up both pages, and the bare one plays playlists that the client has
 * saved, so both sides get the same segments. The swiping and first-video benchmarks drive the
 * whole client by finger and watch the film's clock from inside the page. Films are cut by the
 * service beforehand, and rules for delays or a cut line are set and cleared around the turns,
 * because both sides share one service.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { dramas, longVideos, shortVideos } from '../../../service/content';
import { device } from '../../../service/testing/caller';
import { expect, type Client as Phone } from '../../../tests/support/client';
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
  // Segments 0 and 1 are asked for, one request after the other, so the service has them ready
  // before a clock runs.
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
  // The bare page has to fetch its segments anew, not take them from the browser's cache.
  await session.send('Network.setCacheDisabled', { cacheDisabled: true });
  const origin = new URL(client.url()).origin;
  let turns = 0;
  return {
    client,
    /** Each answers for a video that it has not seen. */
    async openBare(hash: string, cover?: string): Promise<number> {
      // Asking for the path makes the client save the playlist, which is then read back through
      // its host. None of this is in the measured time.
      const path = await client.evaluate((hash) => window.client.pathOf(hash), hash);
      const saved = await (await client.request.get(`${origin}/_host/file${path}`)).text();
      // A browser keeps what it has loaded, also for a film that comes again.
      const playlist = saved.replaceAll(/^http\S+$/gm, `$&?${turns++}`);
      // As a data address the playlist needs no request of its own.
      const address = `data:application/vnd.apple.mpegurl;base64,${Buffer.from(playlist).toString('base64')}`;
      await bare.bringToFront();
      return bare.evaluate(([address, cover]) => window.bare.openVideo(address, cover), [address, cover] as const);
    },
    async openVideo(hash: string): Promise<number> {
      await client.bringToFront();
      return client.evaluate((hash) => window.client.openVideo(hash), hash);
    },
  };
}

bench('opening a video to its first frame', async ({ service, openPage, compare }) => {
  const { openBare, openVideo } = await openPages({ service, openPage });
  // The two sides come from opposite ends: with ten films the bare page starts at 0 and the client
  // at 9. `openBare` has the client look up the playlist, so a film used there first would no
  // longer be new to the client.
  let [bare, own] = [0, hashes.length];
  await compare({ baseline: () => openBare(hashes[bare++]!), subject: () => openVideo(hashes[--own]!) });
});

/** All of it may be watched. */
const free = dramas.find(({ episodes }) => episodes.length > 20 && episodes.every(({ price }) => price === 0))!;

/** In the client as people have it: milliseconds from the moment that the finger is lifted until the picture moves. */
async function swipeOn(page: Page, finger: Finger): Promise<number> {
  // Not awaited yet: the listener has to be in the page before the finger moves.
  const moves = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const chosen = () => document.querySelector('[data-entry][data-current] [data-chosen] article');
        // Remembered before the swipe, so the film that is still playing cannot be taken for the
        // next one.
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
              // A film that is shown but stands still does not count. If it is first seen at 0,
              // the promise resolves at the first frame where its time is above 0.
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

/** What people swipe through, and how they come there. */
const columns = {
  video: (page: Page) => page.getByRole('navigation').getByRole('button').filter({ hasText: '短视频' }).click(),
  episode: (page: Page) => page.evaluate((dramaId) => window.phone!.open('/ai_drama/player', { dramaId }), free.id),
};

for (const [name, column, delay] of [
  ['the next short video, from the lifted finger to the moving picture', 'video', 0],
  ['the same video with 300 ms round trips to the service', 'video', 300],
  ['the next episode of a drama, from the lifted finger to the moving picture', 'episode', 0],
  ['the same episode with 300 ms round trips to the service', 'episode', 300],
] as const) {
  bench(name, async ({ client, page, finger, service, openPage, compare }) => {
    // `openPages` cuts the short videos alone, so the episodes are cut here.
    await cutFilms(
      service,
      free.episodes.map(({ hash }) => hash),
    );
    const { openBare } = await openPages({ service, openPage });
    const slow = async () => {
      // Without a delay the list is empty, and the rule for advertisements is the only one set.
      const paths = delay ? ['/ai_drama/*', '/m3/*', '/video/*'] : [];
      for (const path of paths) await service.rule({ path, delay });
      // Otherwise some of the places hold pictures that do not move.
      await service.rule({ path: '/ad/list', code: 1, data: { ads: [], video_header_ads: [], short_video_ads: [] } });
    };
    await slow();
    await client.open(page);
    await page.getByTestId('home').waitFor();
    await columns[column](page);
    let bare = 0;
    await compare({
      async baseline() {
        // The bare page plays without the delays, also in the benchmarks with 300 ms, so the
        // client is held to the same baseline there.
        await service.clearRules();
        return openBare(hashes[bare++]!);
      },
      async subject() {
        await page.bringToFront();
        // The baseline has cleared all rules, so they are set again before the client goes on.
        await slow();
        // Somebody looks at each film for a moment.
        await expect
          .poll(() =>
            page
              .locator('[data-entry][data-current] [data-chosen] video')
              .filter({ visible: true })
              .evaluate((film: HTMLVideoElement) => film.currentTime),
          )
          .toBeGreaterThan(2);
        return swipeOn(page, finger);
      },
    });
  });
}

/** Milliseconds from the tap on 短视频 until the picture moves, on a phone that has seen nothing but the home. */
async function firstVideo(browser: Browser, phone: Phone, slowDown: () => Promise<void>): Promise<number> {
  const context = await browser.newContext();
  const page = await context.newPage();
  await phone.openHome(page);
  // The pictures that somebody sees there.
  await page.waitForFunction(() => {
    // Pictures that overlap the window at least in part; those further down or to the side may
    // still be loading.
    const seen = [...document.querySelectorAll<HTMLImageElement>('[data-testid="home"] img')].filter((picture) => {
      const { left, right, top, bottom } = picture.getBoundingClientRect();
      return right > 0 && left < innerWidth && bottom > 0 && top < innerHeight;
    });
    // The count guards against an empty list, for which `every` would be true. A picture that
    // failed is also `complete`, but has no natural width.
    return seen.length > 3 && seen.every(({ complete, naturalWidth }) => complete && naturalWidth > 0);
  });
  // The home loads at full speed; the line turns slow just before the tap.
  await slowDown();
  const moves = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = async () => {
          const tapped = performance.now();
          let first: number | undefined;
          for (;;) {
            await new Promise(requestAnimationFrame);
            const film = document.querySelector<HTMLVideoElement>('[data-chosen] article video');
            if (!film) continue;
            first ??= film.currentTime;
            if (film.currentTime > first) return resolve(performance.now() - tapped);
          }
        };
        // The capture phase starts the clock before the client's own handlers for the tap have
        // run.
        addEventListener('click', look, { once: true, capture: true });
      }),
  );
  await page.getByRole('navigation').getByRole('button').filter({ hasText: '短视频' }).tap();
  const took = await moves;
  await context.close();
  return took;
}

bench('the first short video of a new phone at 250 kbit/s', async ({ browser, client, service, openPage, compare }) => {
  // Six new phones, each on a slow line.
  bench.slow();
  const { openBare } = await openPages({ service, openPage });
  const { hash, image } = (await device(service.address).call('/video/list', { category: -1 })).data.list[0];
  const slowDown = () => service.line(250);
  await compare({
    turns: 5,
    async baseline() {
      await slowDown();
      // The time in the address makes the cover new to the browser in each turn.
      return openBare(hash, `${service.address}/${image}_2.f1d?${Date.now()}`);
    },
    async subject() {
      await service.clearRules();
      // Empties the record, so the count further down covers this turn alone.
      await service.clearRequests();
      const phone = await client.another();
      const took = await firstVideo(browser, phone, slowDown);
      await phone.stopHost();
      // The new phone has to have asked once for this playlist; otherwise the two times would
      // belong to different films.
      expect(await service.requests(`/m3/${hash}.m3`), 'both play the same film').toHaveLength(1);
      return took;
    },
  });
});

bench('downloading a film', async ({ service, openPage, compare }) => {
  const { client } = await openPages({ service, openPage });
  const directory = await mkdtemp(join(tmpdir(), 'lumacast-bench-'));
  // Sorted by length, the last sixteen are the longest; a film is used once on each side, so there
  // is one for each of up to sixteen turns.
  const longest = longVideos.toSorted((a, b) => a.duration - b.duration).slice(-16);
  const segments = new Map<string, string[]>();
  for (const { hash } of longest) {
    const path = await client.evaluate((hash) => window.client.pathOf(hash), hash);
    const playlist = await (await client.request.get(`${new URL(client.url()).origin}/_host/file${path}`)).text();
    // The lines that begin with `http` are the segments, in playing order.
    segments.set(hash, playlist.match(/^http.*$/gm)!);
    // The service cuts its films when they are first asked for.
    for (const address of segments.get(hash)!) await (await fetch(address)).arrayBuffer();
  }
  let [bare, own] = [0, 0];
  await compare({
    async baseline() {
      const began = performance.now();
      // `bare` is raised before the loop body runs, so the first film's files are called `1_0`,
      // `1_1` and so on.
      for (const [at, address] of segments.get(longest[bare++]!.hash)!.entries())
        await writeFile(join(directory, `${bare}_${at}`), Buffer.from(await (await fetch(address)).arrayBuffer()));
      return performance.now() - began;
    },
    subject: () => client.evaluate((hash) => window.client.download(hash), longest[own++]!.hash),
  });
  await rm(directory, { recursive: true });
});

bench('a downloaded film to its first frame, without a network', async ({ service, openPage, compare }) => {
  const { client, openBare } = await openPages({ service, openPage });
  // All films are on the phone before the first turn, so the measured part is opening alone.
  for (const hash of hashes) await client.evaluate((hash) => window.client.download(hash), hash);
  let [bare, own] = [0, hashes.length];
  await compare({
    baseline: () => openBare(hashes[bare++]!),
    async subject() {
      // From here the service is cut off for every path, so the film has to come from the phone.
      // The rule goes after the turn, because the baseline needs the service again.
      await service.rule({ path: '/*', cut: true });
      await client.bringToFront();
      const took = await client.evaluate((hash) => window.client.openDownload(hash), hashes[--own]!);
      await service.clearRules();
      return took;
    },
  });
});
