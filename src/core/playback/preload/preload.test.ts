import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { AppConfig } from '@/domain/models/app_config';
import { shortVideos } from '../../../../service/content';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { SmartVideoPreloadService } from './smart_video_preload_service';
import { VideoPreloadPolicy } from './video_preload_policy';
import { VideoSegmentPreloader } from './video_segment_preloader';

const hashes = shortVideos.map((video) => video.hash);
const { instance: playlists } = SmartVideoPreloadService;
const { instance: segments } = VideoSegmentPreloader;

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  const address = `${client.service}/`;
  ServerConfig.appConfig = AppConfig.of({ res_server: address, m3_server: address, ts_server: address });
  playlists.start();
  segments.setEnabled(true);
});
afterAll(() => client.close());
beforeEach(() => {
  for (const preloader of [playlists, segments]) preloader.setScopeVisible('feed', true);
  VideoPreloadPolicy.setVideoPreloadAppForeground(true);
});

test('what comes next is there before anybody asks', async () => {
  const [first, second] = hashes.slice(0, 2) as [string, string];
  playlists.addPreload(first);
  await expect.poll(() => playlists.has(first)).toBe(true);
  await segments.preloadSegment(second);
  expect(segments.has(second)).toBe(true);
  expect(segments.getStatus()).toMatchObject({ cachedCount: 1, loadingCount: 0, tasksInQueue: 0 });
  expect(segments.getStatus().preCacheSizeMB).toBeGreaterThan(0.01);
});

test('nothing is fetched ahead while nobody looks or the client is in the background', async () => {
  await client.door.clearRequests();
  const [first, second, third] = hashes.slice(2, 5) as [string, string, string];
  VideoPreloadPolicy.setVideoPreloadAppForeground(false);
  playlists.addPreload(first);
  await segments.preloadSegment(first);
  VideoPreloadPolicy.setVideoPreloadAppForeground(true);
  for (const preloader of [playlists, segments]) preloader.setScopeVisible('feed', false);
  playlists.addPreload(second);
  await segments.preloadSegment(third);
  expect(await client.door.requests()).toEqual([]);
  expect(playlists.getStatus()).toMatchObject({ queueSize: 1, loadingCount: 0 });
  playlists.setScopeVisible('feed', true);
  await expect.poll(() => playlists.has(second)).toBe(true);
});
