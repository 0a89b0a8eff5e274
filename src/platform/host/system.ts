/*
 * Builds the system module from the device settings, the data directory and the source of text
 * messages. Paths from callers are resolved in the data directory before a package is read, and
 * addresses pass two checks before a program is started for them.
 */
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { release } from 'node:os';
import type { Settings } from '../contract/settings';
import { opensOutside, type System } from '../contract/system';
import { readPackage } from './packages';
import type { DataDirectory } from './storage/data_directory';
import { madeOnce } from './storage/kept_file';
import type { TextMessages } from './text_messages';

export interface SystemOptions {
  /** False where no browser may be opened, as in tests. */
  opensBrowser?: boolean;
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
  // A missing opener is reported by an event after `spawn` has returned; without a listener that
  // event would be thrown and end the host.
  child.on('error', () => {});
  child.unref();
  return child.pid !== undefined;
}

const isIdentifier = (content: Buffer) => /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/.test(content.toString());

export function createSystem(
  data: DataDirectory,
  device: Settings['device'],
  texts: TextMessages,
  options: SystemOptions,
): System {
  const identifier = madeOnce(data.system('device_identifier'), randomUUID, isIdentifier).toString();
  return {
    // The identifier comes after the spread and so wins over one in the settings; an empty
    // `osVersion` gives way to the release of this computer.
    information: async () => ({ ...device, identifier, osVersion: device.osVersion || release() }),
    readPackage: (path) => readPackage(data.resolve(path)),
    residentMemory: async () => process.memoryUsage().rss,
    openOutside: async (url) => options.opensBrowser === true && opensOutside(url) && open(url.trim()),
    watchTexts: texts.watch,
  };
}
