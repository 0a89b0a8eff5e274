/*
 * Runs the playlist and segment preloaders against a service started in process and checks what
 * they fetch, refuse or leave queued. Both are singletons that keep what they have loaded from one
 * test to the next, so each test takes its own slice of the hashes: 0 to 1, 2 to 4, then four per
 * row from 5 on. Scope and foreground are set again before each test, since the second one
 * switches them off.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { AppConfig } from '@/domain/models/app_config';
import { shortVideos } from '../../../../service/content';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { DeviceAdaptiveConfig } from '../../services/device/device_adaptive_config';
import { NetworkQualityService } from '../../services/device/network_quality_service';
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
afterEach(() => vi.restoreAllMocks());

test('what comes next is there before anybody asks', async () => {
  const [first, second] = hashes.slice(0, 2) as [string, string];
  playlists.addPreload(first);
  // addPreload returns before the playlist has arrived, so this has to poll; preloadSegment below
  // can simply be awaited.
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
  // The two refusals differ: in the background the first hash was turned away for good, while the
  // second, with just the scope missing, was queued and loads once the scope is back.
  expect(playlists.getStatus()).toMatchObject({ queueSize: 1, loadingCount: 0 });
  playlists.setScopeVisible('feed', true);
  await expect.poll(() => playlists.has(second)).toBe(true);
});

/**
 * Rows take four hashes each, starting at 5, 9, 13 and 17, so the content needs at least 21 short
 * videos.
 */
let next = 5;
test.each([
  ['good', 'flagship', 2, true],
  ['good', 'low', 1, true],
  ['poor', 'flagship', 0, true],
  ['veryPoor', 'flagship', 0, false],
] as const)('on a %s network a %s device fetches %i beginnings at once; playlists: %s', async (...row) => {
  const [quality, level, beginnings, hasPlaylist] = row;
  vi.spyOn(NetworkQualityService.instance, 'quality', 'get').mockReturnValue(quality);
  DeviceAdaptiveConfig.instance.level = level;
  const [playlist, ...films] = hashes.slice(next, next + 4) as [string, string, string, string];
  next += 4;
  // The budget is checked before the first await, so of three calls made together a flagship takes
  // two and refuses the third; a refused segment is not queued.
  await Promise.all(films.map((hash) => segments.preloadSegment(hash)));
  expect(films.filter((hash) => segments.has(hash))).toHaveLength(beginnings);
  playlists.addPreload(playlist);
  expect(playlists.getStatus().loadingCount).toBe(Number(hasPlaylist));
  await expect.poll(() => playlists.has(playlist)).toBe(hasPlaylist);
});
