/*
 * Tests the saving of a server environment through the page's state, without rendering the page.
 * The host runs in process, so preferences are really written and read back, while toasts are
 * caught in an array. Each test starts from production, with no stored choice and with old startup
 * caches, so that what saving changes can be told apart from what was there before.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { Environment, ServerConfig } from '@/core/globals/server_config';
import { EnvConfigService, startupCacheKeys } from '@/core/services/env_config_service';
import { ToastService } from '@/kit/toast/toast_service';
import { host } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { EnvSwitchPageState } from './env_switch_state';

let client: InProcess;
const toasts: string[] = [];
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(async () => {
  toasts.length = 0;
  vi.spyOn(ToastService, 'show').mockImplementation((message) => void toasts.push(message));
  client.configure({ environment: { debugTools: true } });
  ServerConfig.currentEnv = Environment.production;
  await host.preferences.remove('app_environment', 'local_ip_server');
  // The old values matter: only because they are there does finding null later prove that saving
  // removed them.
  for (const key of startupCacheKeys) await host.preferences.set(key, 'old');
});
afterEach(() => vi.restoreAllMocks());

/**
 * Does what a user does on the page: opens it afresh, picks, types and saves. The answer tells
 * whether the choice was stored.
 */
const choose = async (selected: number, address: string) => {
  const page = new EnvSwitchPageState();
  page.set({ selected, address });
  return page.save();
};

it.each([
  [Environment.direct, ' 10.0.0.5:80 ', 'http://10.0.0.5:80', 'IP直连'],
  [Environment.direct, 'https://dev.example', 'https://dev.example', 'IP直连'],
  [Environment.test, '', undefined, '测试环境'],
  [Environment.production, '', undefined, '正式环境'],
])('stores environment %i with "%s" for the next start', async (selected, address, server, name) => {
  expect(await choose(selected, address)).toBe(true);
  expect(toasts).toEqual(['环境已切换，请完全关闭App后重新打开']);
  expect(await Promise.all(startupCacheKeys.map((key) => host.preferences.get(key)))).toEqual(
    startupCacheKeys.map(() => null),
  );

  // Both values in memory are spoiled first, as a new start would not have them. Loading must
  // bring the choice back from the preferences alone.
  ServerConfig.currentEnv = Environment.production;
  ServerConfig.localIpServer = 'forgotten';
  await EnvConfigService.loadEnvConfig();
  expect(EnvConfigService.currentEnvName).toBe(name);
  if (server) expect(EnvConfigService.getServerList()).toEqual([server]);
});

it('refuses an empty address, and everything without the tools', async () => {
  expect(await choose(Environment.direct, '  ')).toBe(false);
  expect(toasts).toEqual(['请输入IP地址']);
  // Takes the developers' tools away, after which saving is refused before it stores anything. The
  // null below covers both refusals of this test.
  client.configure({});
  expect(await choose(Environment.test, '')).toBe(false);
  expect(await host.preferences.get('app_environment')).toBeNull();
});

it('says so when the choice cannot be stored', async () => {
  // Makes every write fail, so saving has to answer false and show its error instead of rejecting.
  // The spies are undone after the test.
  vi.spyOn(host.preferences, 'set').mockRejectedValue(new Error('disk full'));
  vi.spyOn(ToastService, 'error').mockImplementation((message) => void toasts.push(message));
  expect(await choose(Environment.test, '')).toBe(false);
  expect(toasts).toEqual(['保存失败，请重试']);
});
