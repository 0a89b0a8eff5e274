/*
 * Drives `CDNService` against an in-process service whose door can be told to fail on chosen
 * paths. The checks and the chosen backup live in the module and outlast a single step, so the
 * order of the steps matters and the clock has to be moved to make a check old.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { AppConfig } from '@/domain/models/app_config';
import { VideoModel } from '@/domain/models/video';
import { parseList } from '@/domain/parse';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { OtherAPI } from './api/api_other';
import { VideoAPI } from './api/api_video';
import { CDNService, type DeliveryRole } from './cdn_service';

let client: InProcess;
let video: VideoModel;
// The configuration must be in place first, because the service reads its hosts from it.
beforeAll(async () => {
  client = await startInProcess();
  ServerConfig.appConfig = AppConfig.fromJson((await OtherAPI.getConfig()).data);
  video = parseList((await VideoAPI.getList(-1)).data?.list, VideoModel.fromJson)[0]!;
});
afterAll(() => client.close());
afterEach(() => vi.useRealTimers());

const later = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000);
const status = async (role: DeliveryRole, path: string) =>
  (await host.http.request({ url: CDNService.getActive(role) + path, answer: 'stream' })).status;

it('takes pictures, playlists and segments from the backup while the resource host is down', async () => {
  // Only the date is faked; the timers that real requests may need keep running.
  vi.useFakeTimers({ toFake: ['Date'] });
  const roles = ['res_server', 'm3_server', 'ts_server'] as const;
  const main = roles.map((role) => ServerConfig.appConfig[role]);
  const backup = `${client.service}/backup/`;
  expect(await CDNService.ensureAvailable()).toBe(true);
  expect(roles.map(CDNService.getActive)).toEqual(main);

  // One failing host is enough to move all three roles to the backup.
  await client.door.rule({ path: new URL(main[0]!).pathname, status: 503 });
  // Six minutes exceed the five for which the earlier good check counts.
  later(6);
  expect(await CDNService.ensureAvailable()).toBe(true);
  expect(roles.map(CDNService.getActive)).toEqual([backup, backup, backup]);
  expect(await status('res_server', video.image)).toBe(200);
  expect(await status('m3_server', `m3/${video.hash}.m3`)).toBe(200);

  await client.door.clearRules();
  expect(await CDNService.ensureAvailable()).toBe(true);
  expect(CDNService.getActive('m3_server'), 'a check counts for five minutes').toBe(backup);
  later(6);
  expect(await CDNService.ensureAvailable()).toBe(true);
  expect(roles.map(CDNService.getActive)).toEqual(main);

  // A mark replaces the stored check at once, without moving the clock. With no host left, the
  // choice stays on the configured ones.
  CDNService.markUnavailable(main[0]!);
  CDNService.markUnavailable(backup);
  expect(await CDNService.ensureAvailable()).toBe(false);
  expect(roles.map(CDNService.getActive)).toEqual(main);
});

it.each([
  ['missing', { status: 404 }, true],
  ['ill', { status: 500 }, false],
  ['cut', { cut: true }, false],
])('judges a host by its answer: %s', async (name, rule, isWell) => {
  // Checks are stored by address, so each row needs a path of its own.
  const path = `/${name}`;
  // The slash is there because the service appends one to an address that lacks it.
  await client.door.rule({ path: `${path}/`, ...rule });
  expect(await CDNService.testConnection(client.service + path)).toBe(isWell);
  await CDNService.testConnection(client.service + path);
  // The second call is served from the stored check, also when that check failed.
  expect(await client.door.requests(`${path}/`)).toHaveLength(1);
});
