/*
 * Plays films through window.films and checks them against a service that can be told to fail,
 * damage or refuse single paths. The tests open a film by its hash or address, read its state by
 * index, and take a moving position as proof that it plays. Rules decide which host or piece
 * fails, and the recorded requests show where pieces came from. One group puts a small server of
 * its own in between to alter the pieces. The last tests leave the player and follow the selling
 * of films.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { longVideos } from '../../service/content';
import type { Client } from '../support/client';
import { expect, test } from './kit';

/**
 * Free and longer than a minute, since a test below seeks to second 60.
 */
const [first, second, third] = longVideos.filter((film) => film.price === 0 && film.duration > 60);
const paid = longVideos.find((film) => film.price > 0)!;

type Films = Window['films'];
/**
 * Carries the arguments into the page, where window.films lives; the types follow its open method.
 */
const open = (page: Page, ...args: Parameters<Films['open']>) =>
  page.evaluate((args) => window.films.open(...args), args);
/**
 * Films are numbered in the order of their opening, so the second one opened is 1.
 */
const state = async (page: Page, film = 0) => (await page.evaluate(() => window.films.states()))[film]!;
/**
 * Playing means that the position moves: from 12.0 it has to pass 12.3. The state alone could say
 * so while the picture stands still.
 */
const plays = async (page: Page, film = 0) => {
  const { position } = await state(page, film);
  await expect.poll(async () => (await state(page, film)).position).toBeGreaterThan(position + 0.3);
};
/**
 * Matches in the middle of the path, so pieces from the backup host are included.
 */
const segmentsOf = (paths: { path: string }[], hash: string) =>
  paths.map(({ path }) => path).filter((path) => path.includes(`/video/${hash}/`));

// This open is the fixture that loads a kit page, not the function above that opens a film.
test.beforeEach(({ open }) => open('films'));

test('a hash becomes a picture; the phone keeps what it has fetched', async ({ page, service }) => {
  await page.evaluate((hash) => window.films.prepare(hash), first!.hash);
  // Preparing fetches two pieces before anything is opened.
  expect(segmentsOf(await service.requests(), first!.hash)).toHaveLength(2);
  await service.clearRequests();
  // Playlists now fail on both hosts and so does the first piece, so the start has to come from
  // what the phone kept. The requests were cleared to make the last check count from here.
  for (const host of ['', '/backup']) await service.rule({ path: `${host}/m3/*`, status: 500 });
  await service.rule({ path: `/video/${first!.hash}/0.m4s`, status: 500 });
  await open(page, first!.hash);
  await plays(page);
  // Zero digits allow a difference of less than half a second.
  expect((await state(page)).duration).toBeCloseTo(first!.duration, 0);
  expect(segmentsOf(await service.requests(), first!.hash)).not.toContain(`/video/${first!.hash}/0.m4s`);
});

test('a film goes on when its content host fails while it plays', async ({ page, service }) => {
  await open(page, first!.hash);
  await plays(page);
  await service.rule({ path: '/video/*', status: 503 });
  // Eight seconds before the end lie pieces that are still to be fetched, now that the main host
  // refuses.
  await page.evaluate((at) => window.films.seek(at), first!.duration - 8);
  await plays(page);
  expect(segmentsOf(await service.requests(), first!.hash)).toContainEqual(expect.stringMatching(/^\/backup/));
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a segment that never comes says so, and comes at the next try', async ({ page, service }) => {
  // Both hosts have to fail, as the backup would otherwise step in without an alert.
  for (const path of ['/video/*', '/backup/video/*']) await service.rule({ path, status: 503 });
  await open(page, first!.hash);
  await expect(page.getByRole('alert')).toContainText('视频加载失败，请检查网络后重试');
  await service.clearRules();
  await page.getByRole('button', { name: '重试' }).tap();
  await plays(page);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a film goes over pieces that nobody gives, to its end; once they are there it is whole', async ({
  page,
  service,
}) => {
  const { hash, duration } = first!;
  // Each lasts two seconds.
  for (const host of ['', '/backup'])
    for (const piece of [0, 3, Math.ceil(duration / 2) - 1])
      await service.rule({ path: `${host}/video/${hash}/${piece}.m4s`, damaged: true });
  // The damaged pieces cover seconds 0 to 2, 6 to 8 and the end. For a film of 61 seconds the last
  // index is ceil(30.5) − 1 = 30.
  await open(page, hash);
  const isPast = (second: number) => expect.poll(async () => (await state(page)).position).toBeGreaterThan(second);
  await isPast(2);
  // From 5 the film runs into the gap at 6, and passing 8 shows that it got over it.
  await page.evaluate(() => window.films.seek(5));
  await isPast(8);
  await page.evaluate((at) => window.films.seek(at), duration - 4);
  await expect.poll(async () => (await state(page)).state).toBe('ended');
  await expect(page.getByRole('alert')).toHaveCount(0);

  // Whoever goes to an end that is lost sees the one that there is.
  const end = Math.ceil(second!.duration / 2);
  for (const host of ['', '/backup'])
    for (const piece of [end - 2, end - 1])
      await service.rule({ path: `${host}/video/${second!.hash}/${piece}.m4s`, status: 404 });
  // Opening adds a film to the list, and the checks below read index 0, so they count on the
  // earlier one being gone.
  await page.evaluate(() => window.films.forget());
  await open(page, second!.hash);
  await plays(page);
  // One second before the end lies within the two lost pieces, so the film has to end without
  // them.
  await page.evaluate((at) => window.films.seek(at), second!.duration - 1);
  await expect.poll(async () => (await state(page)).state).toBe('ended');

  await service.clearRules();
  await page.evaluate(() => window.films.forget());
  await open(page, hash);
  const hasArrived = (second: number) =>
    page.locator('video').evaluate(({ buffered }: HTMLVideoElement, at) => {
      // Buffered ranges are no array, so they are copied into pairs. A range holds its start but
      // not its end.
      const ranges = Array.from({ length: buffered.length }, (_, one) => [buffered.start(one), buffered.end(one)]);
      return ranges.some(([start = 0, end = 0]) => start <= at && at < end);
    }, second);
  // Seconds 1 and 7 lie in pieces 0 and 3, which were skipped while damaged and must now be there.
  for (const second of [1, 7]) {
    await page.evaluate((at) => void window.films.seek(at), second);
    await expect.poll(() => hasArrived(second)).toBe(true);
  }
});

test('a film that the network fails goes on where it was, also in full screen', async ({ page, service }) => {
  await open(page, first!.hash);
  await plays(page);
  await page.getByTestId('player_gestures').tap();
  await page.getByRole('button', { name: '全屏', exact: true }).tap();
  for (const path of ['/video/*', '/backup/video/*']) await service.rule({ path, status: 503 });
  // Not waited for: with both hosts refusing, the seek may not finish before the alert is due.
  await page.evaluate(() => void window.films.seek(60));
  await expect(page.getByRole('alert')).toContainText('视频加载失败，请检查网络后重试');
  await page.getByRole('button', { name: '退出全屏' }).first().tap();
  // Nobody has to ask for it.
  await service.clearRules();
  await plays(page);
  await expect(page.getByRole('alert')).toHaveCount(0);
  // Close to the 60 that was sought, so the film did not start over.
  expect((await state(page)).position).toBeGreaterThan(59);
});

test('a damaged playlist says so, and is fetched anew at the next try', async ({ page }) => {
  await open(page, first!.hash, { autoplay: false });
  await page.evaluate(() => window.films.forget());
  // Overwrites the playlist on the phone with text that is none, after the first opening and
  // before the next one reads it.
  await page.evaluate((path) => window.films.write(path, 'no playlist'), `/external/video_${first!.hash}.m3u8`);
  await open(page, first!.hash);
  await expect(page.getByRole('alert')).toContainText('视频文件已损坏，暂时无法播放');
  await page.getByRole('button', { name: '重试' }).tap();
  await plays(page);
});

test('a film whose decoder dies goes on by itself; one that dies there again and again says so', async ({ page }) => {
  await open(page, first!.hash);
  await plays(page);
  const die = () =>
    page.locator('video').evaluate((film: HTMLVideoElement) => {
      // An own property hides the element's built-in error for the length of the event. It must be
      // configurable, or it could not be deleted again, and the error would seem to last.
      Object.defineProperty(film, 'error', { value: { code: MediaError.MEDIA_ERR_DECODE }, configurable: true });
      film.dispatchEvent(new Event('error'));
      Reflect.deleteProperty(film, 'error');
    });
  await page.evaluate(() => window.films.seek(30));
  await die();
  await plays(page);
  // Beyond the 30 that was sought: it recovers in place, not from the beginning.
  expect((await state(page)).position).toBeGreaterThan(30);
  await expect(page.getByRole('alert')).toHaveCount(0);
  // Each poll kills the decoder once more, until the player gives up and shows the alert.
  const hasEnded = async () => {
    await die();
    return page.getByRole('alert').isVisible();
  };
  await expect.poll(hasEnded).toBe(true);
  await expect(page.getByRole('alert')).toContainText('视频文件已损坏，暂时无法播放');
});

test('a file that is gone is not the fault of the device', async ({ page }) => {
  await open(page, '/documents/gone.mp4');
  await expect(page.getByRole('alert')).toContainText('视频文件不存在，可能已被删除');
});

test.describe('a film with something wrong inside it', () => {
  let server: Server;
  // Closing alone waits for open connections, and the browser may keep some, so they are cut as
  // well.
  test.afterEach(() => server.close().closeAllConnections());

  /** The same film from a host of its own, which changes its pieces. */
  const serve = async (page: Page, client: Client, pieces: number, change: (piece: Buffer, at: number) => Buffer) => {
    const { hash } = first!;
    // The film is opened once without playing, because the server below takes its pieces through
    // the playlist path of this film.
    await open(page, hash, { autoplay: false });
    server = createServer(async (request, reply) => {
      if (request.url === '/film.m3u8') {
        // Pieces of two seconds each: five of them make a film of ten.
        const lines = Array.from({ length: pieces }, (_, at) => `#EXTINF:2,\n/${at}.m4s\n`);
        reply.end(`#EXTM3U\n#EXT-X-TARGETDURATION:2\n${lines.join('')}#EXT-X-ENDLIST\n`);
        return;
      }
      // From /3.m4s the slash is cut, and parsing stops at the dot, which gives 3.
      const at = Number.parseInt(request.url!.slice(1), 10);
      const path = encodeURIComponent(`/external/video_${hash}.m3u8`);
      const segment = await page.request.get(`${new URL(client.address).origin}/_host/stream/${path}/${at}`);
      reply.end(change(await segment.body(), at));
    });
    // Port 0 lets the system choose a free one, which is known once listening has begun and is
    // read below.
    await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
    await page.evaluate(() => window.films.forget());
    await open(page, `http://127.0.0.1:${(server.address() as AddressInfo).port}/film.m3u8`);
  };

  test('a codec that the engine lacks says so', async ({ page, client }) => {
    // Latin1 turns each byte into one character and back, so the rest stays intact. The new name
    // has the same length, so no size or offset in the piece shifts.
    await serve(page, client, 1, (piece) => Buffer.from(piece.toString('latin1').replaceAll('avc1', 'zzz1'), 'latin1'));
    await expect(page.getByRole('alert')).toContainText('当前设备不支持播放该视频');
  });

  test('a piece on which the engine chokes is left out', async ({ page, client }) => {
    // Spoils the second half of the third piece, seconds 4 to 6, and leaves its beginning
    // readable.
    await serve(page, client, 5, (piece, at) => (at === 2 ? piece.fill(7, piece.length >> 1) : piece));
    await expect.poll(async () => (await state(page)).state).toBe('ended');
    // Past 9 of 10 seconds, so the film went over the bad piece and did not end at it.
    expect((await state(page)).position).toBeGreaterThan(9);
  });
});

test('one film sounds at a time, and none that nobody sees', async ({ page, phone }) => {
  const isHeard = () => page.evaluate(() => window.films.isHeard());
  await open(page, first!.hash);
  await plays(page);
  await open(page, second!.hash);
  await plays(page, 1);
  // Opening the second film has paused the first.
  expect((await state(page)).state).toBe('paused');

  await page.evaluate(() => window.films.cover());
  await expect.poll(isHeard).toBe(false);
  await page.evaluate(() => window.films.back());
  await plays(page, 1);
  await phone.lifecycle('paused');
  await expect.poll(isHeard).toBe(false);
  await phone.lifecycle('resumed');
  await plays(page, 1);
  // Coming back resumes the film that was playing, not the one paused before it.
  expect((await state(page)).state).toBe('paused');

  await page.evaluate(() => window.films.forget());
  await expect.poll(isHeard).toBe(false);
});

test('the finger seeks, turns the sound down, holds for speed and pauses', async ({ page, finger }) => {
  await open(page, third!.hash);
  await plays(page);
  const { x, y, width, height } = (await page.getByTestId('player_gestures').boundingBox())!;
  // Takes shares of the player's width and height, so (0.5, 0.3) is the middle, a little above the
  // centre.
  const at = (across: number, down: number): [number, number] => [x + width * across, y + height * down];

  const { position } = await state(page);
  await finger.drag(at(0.2, 0.5), at(0.7, 0.5));
  await expect.poll(async () => (await state(page)).position).toBeGreaterThan(position + 20);
  await finger.drag(at(0.8, 0.2), at(0.8, 0.7));
  // One digit allows a difference of less than 0.05, so half the height takes the volume from full
  // to between 0.5 and 0.6.
  expect((await state(page)).volume).toBeCloseTo(0.55, 1);
  await finger.drag(at(0.2, 0.2), at(0.2, 0.7));
  // The same drag on the left half leaves the volume as it was.
  expect(await page.evaluate(() => window.films.states()[0]!.volume)).toBeCloseTo(0.55, 1);

  await page.mouse.move(...at(0.5, 0.3));
  // The finger stays down until the speed has been read; lifting it brings the speed back to 1.
  await page.mouse.down();
  await expect(page.getByText('快进中')).toBeVisible();
  expect((await state(page)).speed).toBe(2);
  await page.mouse.up();
  expect((await state(page)).speed).toBe(1);

  await finger.drag(at(0.8, 0.05), at(0.8, 0.95));
  // A drag of nine tenths would go below zero from 0.55, and the volume stops at 0.
  expect((await state(page)).volume).toBe(0);
  await page.getByRole('button', { name: '点按打开声音' }).tap();
  // The button brings back a volume near the earlier one.
  expect((await state(page)).volume).toBeGreaterThan(0.4);

  await finger.touchTwice(at(0.5, 0.3), 100);
  await expect.poll(async () => (await state(page)).state).toBe('paused');
  await expect(page.getByTestId('pause_ad')).toBeVisible();
  await page.getByRole('button', { name: '关闭广告' }).tap();
  await page.getByRole('button', { name: '播放', exact: true }).first().tap();
  await plays(page);
});

test('full screen turns the phone and can be locked; going back turns it again', async ({ page, finger }) => {
  const orientation = () => page.evaluate(() => window.films.orientation());
  await open(page, first!.hash);
  await plays(page);
  const ground = page.getByTestId('player_gestures');
  await ground.tap({ position: { x: 200, y: 60 } });
  await page.getByRole('button', { name: '倍速' }).tap();
  await page.getByRole('radio', { name: '1.5×' }).tap();
  await page.getByRole('button', { name: '全屏', exact: true }).tap();
  await expect.poll(orientation).toBe('landscape');
  await expect.poll(async () => (await ground.boundingBox())!.height).toBe(852);
  await plays(page);
  // The speed chosen before full screen holds inside it.
  expect((await state(page)).speed).toBe(1.5);

  // Waits until the ground can be touched again after the turn, without touching it.
  await ground.tap({ trial: true });
  await page.touchscreen.tap(300, 500);
  await page.getByRole('button', { name: '锁定' }).tap();
  // Position and clock are taken together, to bound how far the locked film may get. After four
  // seconds that is 4 × 1.5 + 2 = 8, so a drag that sought would show, and plays shows that the
  // double touch did not pause.
  const [{ position }, locked] = [await state(page), Date.now()];
  await finger.touchTwice([300, 500], 100);
  await finger.drag([200, 300], [200, 700]);
  await plays(page);
  // It has only played on.
  expect((await state(page)).position - position).toBeLessThan(((Date.now() - locked) / 1000) * 1.5 + 2);
  await page.getByRole('button', { name: '解锁' }).tap();
  await page.evaluate(() => window.films.back());
  await expect.poll(orientation).toBe('portrait');
  await plays(page);
});

test('a paid video is sold from the wallet, with a word about each step', async ({ page, service }) => {
  const guid = await page.evaluate((hash) => window.films.sell(hash), paid.hash);
  const buy = page.getByTestId('paid_content_buy');
  // The balance changes at the service first, and the page has to fetch the user again to know of
  // it.
  const earn = async (add_money: number) => {
    await service.post('account', { guid, add_money });
    await page.evaluate(() => window.films.refreshUser());
  };
  // Takes away enough to bring the balance below the price.
  await earn(-1_000_000);
  await buy.tap();
  await expect(page.getByText('账户余额不足，是否去充值？')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();

  await earn(2_000_000);
  // Refuses one purchase; the next goes through to the service.
  await service.rule({ path: '/video/buy', code: -1, error: '请稍后再试', times: 1 });
  const pay = async () => {
    await buy.tap();
    // Prices are in hundredths: 1200 reads as 12.00. The last match is taken because the dialog
    // before may still be leaving.
    await expect(page.getByText(`是否支付${(paid.price / 100).toFixed(2)}元购买该影片？`).last()).toBeVisible();
    await page.getByRole('button', { name: '确认支付' }).last().tap();
  };
  await pay();
  await expect(page.getByText('购买失败：请稍后再试')).toBeVisible();
  await pay();
  await expect(page.getByText('购买成功！')).toBeVisible();
  await expect(page.getByText('可以播放')).toBeVisible();
  // One refused and one accepted. The attempt without enough money sent no request.
  expect(await service.requests('/video/buy')).toHaveLength(2);
});

test('beyond the free films of a day the offer leads on, and is asked again afterwards', async ({ page, service }) => {
  const guid = await page.evaluate((hash) => window.films.sell(hash), first!.hash);
  await expect(page.getByRole('button', { name: '绑定手机号可继续观看5个视频' })).toBeVisible();
  await page.getByRole('button', { name: '立即分享' }).tap();
  await expect(page.locator('[data-entry="/my/publicity"]')).toBeVisible();
  await page.evaluate(() => window.films.back());

  await page.getByRole('button', { name: '开通VIP' }).tap();
  await expect(page.locator('[data-entry="/my/vip"]')).toBeVisible();
  await service.post('account', { guid, vip_level: 1, vip_days: 30 });
  await page.evaluate(() => window.films.refreshUser());
  // The user is a member by now, but the offer is not asked again while the other page covers it.
  await expect(page.getByText('可以播放')).toHaveCount(0);
  await page.evaluate(() => window.films.back());
  // Going back is what makes it ask, and the film is free to play.
  await expect(page.getByText('可以播放')).toBeVisible();
});
