/*
 * Checks version and hardware rules from tables, and cache clearing, the configuration check and
 * splash pictures against a client started in this process. The cases share that client and its
 * cache directory, so the sizes expected below hold because nothing else lies in the cache when
 * that case begins. Failures of the host or the service are forced with spies, which the cases
 * that set them restore themselves.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { AppConfig } from '@/domain/models/app_config';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { ServerConfig } from '../globals/server_config';
import { OtherAPI } from './api/api_other';
import { UserAPI } from './api/api_user';
import { classifyDevice } from './device/device_adaptive_config';
import { compareVersions, KxService } from './kx_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

// A missing part counts as 0, so 1.2 equals 1.2.0. Parts are compared as numbers: 10 is above 9,
// though as text it would sort below.
test.each([
  ['1.2', '1.2.0', 0],
  ['1.10', '1.9', 1],
  ['1.2.3', '1.3', -1],
  ['1.a', '1.0', 0],
])('version %s against %s: %i', (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order);
});

// In these rows a known chip decides whatever the level is: MT6765 stays low even with 34. For
// unknown hardware the level decides.
test.each([
  ['Snapdragon 8 Gen 3', 28, 'flagship'],
  ['Kirin 820', 28, 'high'],
  ['MT6765', 34, 'low'],
  ['unknown', 33, 'high'],
  ['unknown', 30, 'medium'],
  ['unknown', 28, 'low'],
])('%s with level %i is %s', (hardware, sdkLevel, level) => {
  expect(classifyDevice({ hardware, sdkLevel })).toBe(level);
});

test('clearing the cache leaves what a running download or an open page needs', async () => {
  // The entry directly below /temporary decides, so a film deep inside picked stays, while
  // pictures and picture go although they are spelled alike.
  const used = ['/temporary/hls_a/0.m4s', '/temporary/download_task_1.json', '/temporary/picked/1/film.mp4'];
  for (const path of used) await host.files.write(path, 'kept');
  await host.files.write('/temporary/pictures/1', 'old');
  await host.files.write('/temporary/picture', 'old');
  // Three files of four bytes and two of three make 18; without the two old ones 12 remain.
  expect(await KxService.getCacheSzie()).toBe('18.0B');
  await KxService.clearCache();
  expect(await KxService.getCacheSzie()).toBe('12.0B');
  for (const path of used) expect(await host.files.readText(path)).toBe('kept');
});

test('what could not be removed is no success', async () => {
  await host.files.write('/temporary/picture', 'old');
  const remove = vi.spyOn(host.files, 'remove').mockRejectedValue(new Error('EACCES'));
  expect(await KxService.clearCache()).toBe(false);
  remove.mockRestore();
});

test.each([
  ['an answer without content', { code: 1, data: null }],
  ['a refusal', { code: -66, error: '网络异常' }],
])('%s is a failed check, and the configuration stays', async (_, answer) => {
  const config = { ...AppConfig.empty, qun: 'https://example.com' };
  ServerConfig.appConfig = config;
  const getConfig = vi.spyOn(OtherAPI, 'getConfig').mockResolvedValue(answer as never);
  // Without an argument the configuration is asked for on each call, because its age is at least
  // 0.
  expect(await KxService.checkUpdate()).toBe('failed');
  // Compares identity, so even an equal copy put in its place would fail.
  expect(ServerConfig.appConfig).toBe(config);
  getConfig.mockRestore();
});

test('a splash picture comes decrypted, and a missing one is no failure', async () => {
  // Nobody meets an advertisement in their first minutes.
  await UserAPI.getInfo();
  // Ten minutes ahead, so that the list has a first entry to download.
  await client.door.post('clock', { now: Date.now() + 600_000 });
  const { splash } = AppConfig.fromJson((await OtherAPI.getConfig()).data);
  const picture = await KxService.downloadSplash(`${client.service}/${splash[0]!.image_url}`);
  // A WebP file has its name in bytes 8 to 11, after RIFF and a size; bytes still encrypted would
  // not show it.
  expect(new TextDecoder().decode(picture!.subarray(8, 12))).toBe('WEBP');
  expect(await KxService.downloadSplash(`${client.service}/data/covers/nothing.f1d`)).toBeUndefined();
});
