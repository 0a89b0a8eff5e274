/*
 * Plays two served films in a bare page with hls.js, without the app around them. The service is
 * started once for both tests; for each, the encrypted playlist is fetched and decrypted here,
 * then handed to the page as text. The page collects media events and hls.js errors in one list on
 * its window, which the tests read while the film crosses the seam of its clip, jumps and ends.
 */
import { createDecipheriv } from 'node:crypto';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import { longVideos, shortVideos } from '../service/content';
import { defaultSettings } from '../service/settings';
import { root } from '../tools/setup.mjs';
import { type Program, startProgram } from './support/program';

let service: Program;

test.beforeAll(async () => {
  service = await startProgram('service', ['--test']);
});
test.afterAll(() => service.kill());

/** What a client makes of a film's playlist. */
async function playlistOf(hash: string): Promise<string> {
  const { address } = service.said;
  const { s } = (await (await fetch(`${address}/m3/${hash}.m3`)).json()) as { s: string };
  const { discoveryKey, discoveryIv } = defaultSettings;
  const decipher = createDecipheriv('aes-256-cbc', Buffer.from(discoveryKey), Buffer.from(discoveryIv));
  // The playlist is loaded from a blob URL, against which root paths do not resolve, so the
  // address is put before them, both in quoted attributes and at the start of a line.
  return (decipher.update(s, 'base64', 'utf8') + decipher.final('utf8'))
    .replaceAll('"/video/', `"${address}/video/`)
    .replaceAll('\n/video/', `\n${address}/video/`);
}

/** A page with nothing but hls.js and a picture; tells what the player went through. */
async function play(page: Page, hash: string, from: number): Promise<void> {
  // Any page of the service will do: it gives the player the same origin as the film's pieces.
  await page.goto(`${service.said.address}/status`);
  await page.addScriptTag({ path: join(root, 'node_modules/hls.js/dist/hls.js') });
  await page.evaluate(
    ([text, startPosition]) => {
      const { Hls } = window as unknown as { Hls: typeof import('hls.js').default };
      const video = Object.assign(document.createElement('video'), { muted: true });
      const told: string[] = [];
      for (const name of ['playing', 'waiting', 'seeked', 'ended', 'error']) {
        // The listeners are there before a source is loaded, so that no early event is missed.
        video.addEventListener(name, () => told.push(name));
      }
      document.body.append(video);
      const hls = new Hls({ startPosition });
      // Errors that hls.js recovers from by itself are told too, under their own names, and would
      // spoil the list.
      hls.on(Hls.Events.ERROR, (_, data) => told.push(data.details));
      hls.loadSource(URL.createObjectURL(new Blob([text], { type: 'application/vnd.apple.mpegurl' })));
      hls.attachMedia(video);
      Object.assign(window, { told });
      // play() resolves once playback has begun, so evaluate waits for that; a muted film needs no
      // touch first.
      return video.play();
    },
    [await playlistOf(hash), from] as const,
  );
}

const told = (page: Page) => page.evaluate(() => (window as unknown as { told: string[] }).told.slice());
const time = (page: Page) => page.evaluate(() => document.querySelector('video')!.currentTime);

for (const [kind, film, size] of [
  ['a portrait', shortVideos.find((each) => each.clip === 'fireworks')!, [540, 960]],
  ['a landscape', longVideos.find((each) => each.clip === 'tulips')!, [640, 360]],
] as const) {
  test(`${kind} film plays on where its clip starts over, seeks, and ends`, async ({ page }) => {
    await play(page, film.hash, 10);
    // The clips last twelve seconds.
    await expect.poll(() => time(page)).toBeGreaterThan(13);
    const events = await told(page);
    // From the first 'playing' on nothing else may follow: a 'waiting', an hls.js error or a
    // second 'playing' at the seam makes the list longer.
    expect(events.slice(events.indexOf('playing'))).toEqual(['playing']);
    const picture = await page.evaluate(() => {
      const { videoWidth, videoHeight, buffered } = document.querySelector('video')!;
      return { size: [videoWidth, videoHeight], ranges: buffered.length };
    });
    // A single buffered range means that the seam left no gap.
    expect(picture).toEqual({ size, ranges: 1 });

    await page.evaluate((at) => {
      document.querySelector('video')!.currentTime = at;
    }, film.duration - 1);
    await expect.poll(() => told(page)).toContain('ended');
    // With 0 digits the two may differ by less than half a second.
    expect(await time(page)).toBeCloseTo(film.duration, 0);
    expect(await told(page)).not.toContain('error');
  });
}
