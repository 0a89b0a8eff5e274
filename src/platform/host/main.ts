import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { composeSettings, type Settings } from '../contract/settings';
import { createHost, type RunningHost } from './create_host';
import { type Door, openDoor } from './door/door';
import { builtPage, livePage } from './door/page_source';
import { isDiskFull } from './storage/disk_full';
import { writeWhole } from './storage/write_file';

const { values } = parseArgs({
  options: {
    data: { type: 'string' },
    port: { type: 'string', default: '0' },
    /** Waits for a busy port instead of taking another: an open page is to find this host again. */
    again: { type: 'boolean', default: false },
    /** The port is open already, as file 4: whoever knocked while no host listened is still waiting there. */
    held: { type: 'boolean', default: false },
    service: { type: 'string', default: 'http://127.0.0.1:9' },
    settings: { type: 'string' },
    /** The code of whoever invited this phone. */
    agent: { type: 'string' },
    /** The built page. */
    page: { type: 'string', default: fileURLToPath(new URL('../page', import.meta.url)) },
    /** Serves the sources below this directory in place of the built page. */
    dev: { type: 'string' },
    test: { type: 'boolean', default: false },
    browser: { type: 'boolean', default: false },
  },
});

const fail = (message: string): never => {
  process.stderr.write(`${message}\n`);
  process.exit(2);
};

function readSettings(): Settings {
  try {
    // Some editors begin a file with a mark that nobody sees.
    const text = values.settings ? readFileSync(values.settings, 'utf8').replace(/^\uFEFF/, '') : '{}';
    const settings = composeSettings(JSON.parse(text), values.service);
    if (values.agent) settings.device.installChannel.agent = values.agent;
    return settings;
  } catch (error) {
    return fail(`设置文件无法使用：${values.settings}：${(error as Error).message}`);
  }
}

function openPhone(data: string): RunningHost {
  try {
    const { LUMACAST_SERVICE_KEY: key } = process.env;
    const pass = key ? { origin: values.service, key } : undefined;
    return createHost({ data, settings: readSettings(), opensBrowser: values.browser, pass });
  } catch (error) {
    if (isDiskFull(error)) return fail(`磁盘已满，云帆无法启动。请先腾出空间：${data}`);
    const { code, message } = error as NodeJS.ErrnoException;
    if (code !== 'EACCES' && code !== 'EPERM' && code !== 'EROFS') throw error;
    return fail(`数据目录无法使用：${data}：${message}`);
  }
}

const host = openPhone(values.data ?? fail('--data DIR'));

// The program still ends, as it would without this line, and is started again by whoever started it.
process.on('uncaughtExceptionMonitor', (error) => host.faults.note(error, 'host'));

/** So many starts may a page sleep through that somebody left open. */
const rememberedStarts = 500;

/** A new token for each start; those of the last ones still let an open page back in. */
async function renewTokens(): Promise<string[]> {
  const place = host.data.system('tokens');
  const former = existsSync(place) ? readFileSync(place, 'utf8').split('\n') : [];
  const known = former.filter((one) => /^[0-9a-f]{48}$/.test(one));
  const tokens = [randomBytes(24).toString('hex'), ...known.slice(0, rememberedStarts)];
  // With a full disk only the next start misses it.
  await writeWhole(place, tokens.join('\n')).catch((error) => host.faults.note(error, 'host'));
  return tokens;
}

const options = {
  tokens: await renewTokens(),
  page: values.dev ? await livePage(values.dev) : builtPage(resolve(values.page)),
  pageOptions: { settings: host.settings, test: values.test },
};

async function open(port: number, patience: number): Promise<Door> {
  try {
    return await openDoor(host, { ...options, port, file: values.held ? 4 : undefined });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    if (patience <= 0) return open(0, 0);
    await wait(100);
    return open(port, patience - 1);
  }
}

const door = await open(Number(values.port), values.again ? 100 : 0);
process.stdout.write(`${JSON.stringify({ address: door.address, port: door.port })}\n`);

let isEnding = false;
const stop = async () => {
  if (isEnding) return;
  isEnding = true;
  await door.close();
  await host.close();
  process.exit(0);
};
process.on('SIGTERM', stop);
process.on('SIGINT', stop);
// Ends with whoever started it, also when that one is killed outright.
if (process.channel) process.on('disconnect', stop);
