import { afterAll, beforeAll, expect, test } from 'vitest';
import { host, installHost } from '@/platform/host';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { DeviceService } from '../services/device/device_service';
import { discoverySettings } from '../services/env_config_service';
import { DeferredTaskManager } from './deferred_task_manager';
import { StartupOptimizer } from './startup_optimizer';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());

test('deferred work runs one after the other, whatever fails', async () => {
  const manager = new DeferredTaskManager();
  const done: string[] = [];
  const task = (name: string) => async () => {
    done.push(`${name} begins`);
    await Promise.resolve();
    done.push(`${name} ends`);
    if (name === 'a') throw new Error('no luck');
  };
  manager.tasks.push(task('a'), task('b'));
  await Promise.all([manager.executeAll(), manager.executeAll()]);
  expect(done).toEqual(['a begins', 'a ends', 'b begins', 'b ends']);
});

test.each([
  ['{"qun":"old"}', '0', 'old'],
  ['{"qun":"old"}', 'never', 'old'],
  ['[1]', '0', undefined],
  ['{"qun":', '0', undefined],
])('the stored configuration %s of %s gives %s', async (text, time, group) => {
  await host.preferences.set('startup_config_cache', text);
  await host.preferences.set('startup_config_cache_time', time);
  await host.preferences.set('startup_config_settings', discoverySettings());
  expect((await StartupOptimizer.instance.getCachedConfig())?.qun).toBe(group);
});

test('a device that tells no identifier keeps the one that was made for it', async () => {
  const system = {
    ...host.system,
    information: async () => ({ ...(await client.host.modules.system.information()), identifier: '' }),
  };
  installHost({ ...client.host.modules, system });
  const first = await DeviceService.getUniqueId();
  expect(await DeviceService.getUniqueId()).toBe(first);
  installHost(client.host.modules);
  expect(await DeviceService.getUniqueId()).not.toBe(first);
});
