import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { AppConfig } from '@/domain/models/app_config';
import { contentHostsTag } from '@/platform/contract/streams';
import { host } from '@/platform/host';
import { shortVideos } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { SmartVideoPreloadService } from './preload/smart_video_preload_service';
import { VideoUrlService } from './video_url_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
  use(`${client.service}/`);
});

const [first, second, third] = shortVideos.map((video) => video.hash) as [string, string, string];
const use = (address: string) => {
  ServerConfig.appConfig = AppConfig.of({ res_server: address, m3_server: address, ts_server: address });
};

test('a hash becomes a saved playlist that names its content hosts; callers share one request', async () => {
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
  if (rule) await client.door.rule({ path: `/m3/${hash}.m3`, ...rule });
  expect(await VideoUrlService.getVideoM3u8Url(hash)).toBe('');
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
  const path = await instance.getPath(first);
  await client.door.clearRequests();
  expect(await instance.getPath(first)).toBe(path);
  expect(await client.door.requests(`/m3/${first}.m3`)).toHaveLength(0);
  await host.files.remove(path);
  expect(await instance.getPath(first)).toBe(path);
  expect(await client.door.requests(`/m3/${first}.m3`)).toHaveLength(1);
});
