/*
 * Runs the download queue against a service within the test's own process and a made-up phone
 * whose network can be switched. One test takes two videos from Wi-Fi to mobile data and back, and
 * reads their states from `DownloadStore` as the host reports them.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DownloadState } from '@/platform/contract/downloads';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { longVideos } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { DownloadQueueService } from './download_queue_service';
import { DownloadStore } from './download_store';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

const { instance: queue } = DownloadQueueService;
const phone = createPhone();
const [first, second] = longVideos as [(typeof longVideos)[0], (typeof longVideos)[0]];
/**
 * Looks the task up anew at each call, which lets `waitFor` see changes; undefined while the store
 * has no such task.
 */
const stateOf = ({ hash }: typeof first) =>
  DownloadStore.videoDownloadTaskList.find(({ id }) => id === hash)?.state_code;

test('what waits in the queue does not come over mobile data while only Wi-Fi is allowed', async () => {
  installPhone(phone);
  const server = `${client.service}/`;
  await host.downloads.configure({ servers: { playlists: [server], segments: [server] } });
  await host.downloads.change({ wifiOnly: true, maxConcurrent: 1 });
  // The delay keeps the first video running while the network changes; with one download at a
  // time, the second has to stay queued.
  await client.door.rule({ path: `/video/${first.hash}/*`, delay: 60_000 });
  for (const { hash, title } of [first, second])
    await host.downloads.add({
      id: hash,
      title,
      duration: 1000,
      video_url: `m3u8:${hash}`,
      cover_url: '',
      islongvideo: true,
    });
  await DownloadStore.ready();
  // Comes after `wifiOnly` was set on the host, because the settings are read here.
  await queue.followNetwork();
  await vi.waitFor(() => expect([first, second].map(stateOf)).toEqual([DownloadState.running, DownloadState.queued]));

  phone.connectivity.value = 'mobile';
  await vi.waitFor(() => expect(stateOf(second)).toBe(DownloadState.paused));
  // Asked for on mobile data, this must change nothing: the second video still has to be paused
  // after the first is done, with its segment never requested.
  queue.resumeAfterBackground();
  await client.door.clearRules();
  await vi.waitFor(() => expect(stateOf(first)).toBe(DownloadState.done), 20_000);
  expect(stateOf(second)).toBe(DownloadState.paused);
  expect(await client.door.requests(`/video/${second.hash}/1.m4s`)).toEqual([]);

  phone.connectivity.value = 'wifi';
  await vi.waitFor(() => expect(stateOf(second)).toBe(DownloadState.done), 20_000);
});
