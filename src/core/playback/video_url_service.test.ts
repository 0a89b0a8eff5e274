/*
 * Checks how a video's hash becomes a saved playlist when hosts answer, refuse, send damaged data,
 * delay or are gone. `client.door` sets rules for the replies and records the requests, so the
 * tests can tell which host was asked and how often. Rules, records and server addresses are reset
 * before each test; tests that need other addresses change them in their own body.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { AppConfig } from '@/domain/models/app_config';
import { host } from '@/platform/host';
import { contentHostsTag } from '@/platform/host/playback/playlist';
import { shortVideos } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { SmartVideoPreloadService } from './preload/smart_video_preload_service';
import { VideoUrlService } from './video_url_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
// One test fakes the clock; without this the tests after it would run on that time.
afterEach(() => vi.useRealTimers());
beforeEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
  use(`${client.service}/`);
});

const [first, second, third, fourth] = shortVideos.map((video) => video.hash) as [string, string, string, string];
const use = (address: string) => {
  ServerConfig.appConfig = AppConfig.of({ res_server: address, m3_server: address, ts_server: address });
};

test('a hash becomes a saved playlist that names its content hosts; callers share one request', async () => {
  // The padded hash is trimmed to the same name, so the three calls meet in one running request.
  // The method does not use `this`, which is why it can be passed to `map` bare.
  const paths = await Promise.all([first, ` ${first} `, first].map(VideoUrlService.getVideoM3u8Url));
  expect(new Set(paths)).toEqual(new Set([`/external/video_${first}.m3u8`]));
  expect(await client.door.requests(`/m3/${first}.m3`)).toHaveLength(1);
  const text = await host.files.readText(paths[0]!);
  expect(text).toContain(`\n${client.service}/video/${first}/0.m4s\n`);
  expect(text).toContain(`${contentHostsTag}${client.service}/ ${client.service}/backup/`);
});

test.each([
  ['no hash', '  ', undefined],
  ['an unknown hash', 'f'.repeat(32), undefined],
  ['a damaged answer', second, { damaged: true }],
  ['a refusal', second, { status: 503 }],
])('%s gives no path', async (_, hash, rule) => {
  // `host` is a path prefix here and hides the imported `host`. The rule has to cover the backup
  // too, or the playlist would come from there, as the next test shows.
  if (rule) for (const host of ['', '/backup']) await client.door.rule({ path: `${host}/m3/${hash}.m3`, ...rule });
  expect(await VideoUrlService.getVideoM3u8Url(hash)).toBe('');
});

test('a playlist that one host gives damaged comes from the next', async () => {
  await client.door.rule({ path: `/m3/${second}.m3`, damaged: true });
  expect(await VideoUrlService.getVideoM3u8Url(second)).toBe(`/external/video_${second}.m3u8`);
});

test('a playlist does not wait for the check of its host', async () => {
  use(`${client.service}/backup/`);
  // The delay is longer than the two seconds allowed below, so a playlist that waited for the
  // check would fail the test. The request count at the end shows that the check did go out.
  await client.door.rule({ path: '/backup/', delay: 3_000, times: 1 });
  const before = performance.now();
  expect(await VideoUrlService.getVideoM3u8Url(third)).not.toBe('');
  expect(performance.now() - before).toBeLessThan(2_000);
  expect(await client.door.requests('/backup/')).toHaveLength(1);
});

test('a playlist host that says nothing is passed over as soon as its check fails', async () => {
  // Just `Date` is faked, ten minutes ahead; timers stay real, so delays and requests run as
  // usual.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  await client.door.rule({ path: '/', status: 503 });
  // The playlist would take eight seconds, but the failed check puts another host in place, which
  // aborts the request; the second attempt then goes to the backup.
  await client.door.rule({ path: `/m3/${fourth}.m3`, delay: 8_000 });
  expect(await VideoUrlService.getVideoM3u8Url(fourth)).not.toBe('');
  expect(await client.door.requests(`/backup/m3/${fourth}.m3`)).toHaveLength(1);
});

test('a playlist host that is gone is passed over', async () => {
  ServerConfig.appConfig = AppConfig.of({
    res_server: `${client.service}/`,
    m3_server: 'http://127.0.0.1:1/',
    ts_server: 'http://127.0.0.1:1/',
  });
  const path = await VideoUrlService.getVideoM3u8Url(third);
  expect(await host.files.readText(path)).toContain(`${client.service}/backup/video/${third}/0.m4s`);
});

test('a kept path is answered at once, and found again after the phone was cleaned up', async () => {
  const { instance } = SmartVideoPreloadService;
  // The earlier tests called VideoUrlService directly, which leaves no path in the preload
  // service, so this call is what makes it keep one.
  const path = await instance.getPath(first);
  await client.door.clearRequests();
  expect(await instance.getPath(first)).toBe(path);
  expect(await client.door.requests(`/m3/${first}.m3`)).toHaveLength(0);
  // With the file gone the kept path no longer counts: the playlist is requested once more and
  // saved under the same path.
  await host.files.remove(path);
  expect(await instance.getPath(first)).toBe(path);
  expect(await client.door.requests(`/m3/${first}.m3`)).toHaveLength(1);
});
