/*
 * Checks, with a client started in this process, that a device keeps its guid and that the address
 * of the live page is put together correctly. The client is shared by the tests and closed after
 * the last.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { LocalData } from '@/domain/models/local_data';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { Environment, ServerConfig } from '../../globals/server_config';
import { SessionStore } from '../../globals/session_store';
import { FormatUtils } from '../../utils/format_utils';
import { DeviceService } from './device_service';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

it('gives a device the same guid at every start, also one that tells nothing about itself', async () => {
  const known = await DeviceService.generateCrcMd5();
  expect(known).toMatch(/^[0-9a-f]{32}$/);
  // The last 12 digits are the start of the MD5 of the first 20, so a guid can be checked without
  // its source.
  expect(known.slice(20)).toBe(FormatUtils.generateMD5(known.slice(0, 20)).slice(0, 12));

  const information = await host.system.information();
  const silent = vi.spyOn(host.system, 'information').mockResolvedValue({ ...information, identifier: '' });
  const guid = await DeviceService.generateCrcMd5();
  expect(guid).not.toBe(known);
  // The second call has to find the identifier that the first one stored; a fresh one would give
  // another guid.
  expect(await DeviceService.generateCrcMd5()).toBe(guid);
  // Once the query itself fails, getUniqueId answers the stored identifier bare, without Base64 or
  // build.
  silent.mockRejectedValue(new Error('no information'));
  expect(await DeviceService.getUniqueId()).toBe(await host.preferences.get('device_unique_id'));
  silent.mockRestore();
});

it('leads to the live pages with the device and the screen in the address', () => {
  ServerConfig.baseUrl = 'https://api.example';
  ServerConfig.deviceId = 'd1';
  SessionStore.localData = LocalData.of({ user_guid: 'a b&c' });
  ServerConfig.currentEnv = Environment.production;
  // The height 24.7 arrives as 24, and the guid is escaped so that its & can't split the query.
  expect(ServerConfig.buildRemoteLiveSdkUrl(0, 24.7)).toBe(
    'https://api.example/live.html?guid=a%20b%26c&did=d1&env=3&safeTopHeight=24&safeBottomHeight=0&isNav=0',
  );
  ServerConfig.currentEnv = Environment.test;
  expect(ServerConfig.buildRemoteLiveSdkUrl(0, 0)).toContain('&env=2&');
});
