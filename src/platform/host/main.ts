import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { composeSettings } from '../contract/settings';
import { createHost } from './create_host';
import { openDoor } from './door/door';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string' },
    service: { type: 'string', default: 'http://127.0.0.1:9' },
    settings: { type: 'string' },
    page: { type: 'string', default: fileURLToPath(new URL('../page', import.meta.url)) },
    test: { type: 'boolean', default: false },
    browser: { type: 'boolean', default: false },
  },
});

const fail = (message: string): never => {
  process.stderr.write(`${message}\n`);
  process.exit(1);
};

const readSettings = () => {
  try {
    return composeSettings(values.settings ? JSON.parse(readFileSync(values.settings, 'utf8')) : {}, values.service);
  } catch (error) {
    return fail(`设置文件无法使用：${values.settings}：${(error as Error).message}`);
  }
};

const settings = readSettings();
const host = createHost({
  data: values.data ?? fail('--data is missing'),
  settings,
  opensBrowser: values.browser,
  onExit: () => process.exit(0),
});

const tokenPlace = host.data.system('token');
const formerToken = existsSync(tokenPlace) ? readFileSync(tokenPlace, 'utf8') : undefined;
const token = randomBytes(24).toString('hex');

const options = { token, formerToken, page: values.page, pageOptions: { settings, test: values.test } };
const door = await openDoor(host, { ...options, port: Number(values.port) }).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  return openDoor(host, { ...options, port: 0 });
});
writeFileSync(tokenPlace, token, { mode: 0o600 });
process.stdout.write(`${JSON.stringify({ address: door.address, port: door.port })}\n`);

const stop = async () => {
  await door.close();
  await host.close();
  process.exit(0);
};
process.on('SIGTERM', stop);
process.on('SIGINT', stop);
// Ends with whoever started it, also when that one is killed outright.
if (process.channel) process.on('disconnect', stop);
