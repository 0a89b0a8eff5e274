import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { release } from 'node:os';
import type { DeviceInformation, System } from '../contract/system';
import type { DataDirectory } from './storage/data_directory';

export interface SystemOptions {
  /** Replaces what the device says of itself. */
  device?: Partial<DeviceInformation>;
  /** False where no browser may be opened, as in tests. */
  opensBrowser?: boolean;
  onExit?: () => void;
}

/** An address goes to the opener as an argument of its own, never through a shell. */
function open(url: string): boolean {
  const [command, ...args] =
    process.platform === 'darwin'
      ? ['open', url]
      : process.platform === 'win32'
        ? ['rundll32', 'url.dll,FileProtocolHandler', url]
        : ['xdg-open', url];
  const child = spawn(command!, args, { detached: true, stdio: 'ignore' });
  child.on('error', () => {});
  child.unref();
  return child.pid !== undefined;
}

export function createSystem(data: DataDirectory, options: SystemOptions): System {
  const place = data.system('device_identifier');
  if (!existsSync(place)) writeFileSync(place, randomUUID(), { mode: 0o600 });
  const information: DeviceInformation = {
    identifier: readFileSync(place, 'utf8').trim(),
    brand: 'lumacast',
    model: 'Desktop',
    hardware: 'sm8550',
    buildId: 'LC1',
    sdkLevel: 34,
    osVersion: release(),
    locale: 'zh_CN',
    packageName: 'com.lumacast.android',
    version: '1.0.0',
    installChannel: { tid: '0', agent: '0' },
    ...options.device,
  };
  return {
    information: async () => information,
    residentMemory: async () => process.memoryUsage().rss,
    async openOutside(url) {
      if (!/^[a-z][a-z0-9+.-]*:/i.test(url)) return false;
      return options.opensBrowser === true && open(url);
    },
    async exit() {
      options.onExit?.();
    },
  };
}
