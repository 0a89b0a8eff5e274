import { spawn, spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { hold } from './lock.mjs';
import { installPackages, root } from './setup.mjs';

const usage = 'npm start -- [--no-open] [--port N] [--data DIR] [--settings FILE] [--invite LINK]';

function fail(message) {
  console.error(message);
  process.exit(2);
}

function readOptions() {
  const options = {
    open: { type: 'boolean', default: true },
    port: { type: 'string', default: '4180' },
    data: { type: 'string' },
    settings: { type: 'string' },
    /** Another person's invitation: this phone joins them on their service. */
    invite: { type: 'string' },
    /** `window.phone` in the page, and a quiet service that signs in with the code 2468. */
    test: { type: 'boolean', default: false },
    /** The page follows its sources. */
    dev: { type: 'boolean', default: false },
  };
  try {
    const { values } = parseArgs({ options, allowNegative: true });
    if (/^\d{1,5}$/.test(values.port) && Number(values.port) < 65536) return values;
    return fail(`--port ${values.port}：端口应在 0 到 65535 之间`);
  } catch (error) {
    return fail(`${error.message.split('.')[0]}\n${usage}`);
  }
}

/** What the settings say; the address of another service, when they name one, without its last slash. */
function readSettings(file) {
  if (!file) return {};
  try {
    // Some editors begin a file with a mark that nobody sees.
    const { service, ...settings } = JSON.parse(readFileSync(file, 'utf8').replace(/^\uFEFF/, '')) ?? {};
    return { ...settings, service: typeof service === 'string' ? service.replace(/\/$/, '') : service };
  } catch (error) {
    return fail(`设置文件无法使用：${file}：${error.message}`);
  }
}

function readInvitation(link) {
  if (link === undefined) return {};
  // Also with the words in which the client copies it.
  const [, service, agent] = /(https?:\/\/[^/\s]+)\/invite\?agent=(\d+)$/.exec(link.trim()) ?? [];
  return agent ? { service, agent } : fail(`--invite ${link}：这不是邀请链接`);
}

/** Two phones never share their files: the second one that is started gets a directory of its own. */
function takeDirectory(named) {
  const own = (directory) => {
    try {
      mkdirSync(directory, { recursive: true });
      return hold(join(directory, 'running'));
    } catch (error) {
      return fail(`目录无法使用：${directory}：${error.message}\n可用 --data DIR 指定另一个目录。`);
    }
  };
  if (named) return own(resolve(named)) ? resolve(named) : fail(`${named} 正被另一个云帆使用`);
  for (let number = 1; ; number += 1) {
    const directory = join(root, number === 1 ? '.data' : `.data/phone_${number}`);
    if (own(directory)) return directory;
  }
}

const children = new Set();
let stopping = false;

/** Ends every program; one that does not want to end is killed. */
function stop(code = 0) {
  if (stopping) return;
  stopping = true;
  const leave = () => children.size === 0 && process.exit(code);
  for (const child of children) {
    child.on('close', leave);
    // On Windows a signal would end it before it has kept the last second; both end when they are let go of.
    if (process.platform === 'win32' && child.connected) child.disconnect();
    else child.kill('SIGTERM');
  }
  setTimeout(() => {
    for (const child of children) child.kill('SIGKILL');
  }, 2000);
  leave();
}

/** When programs died, by their file. */
const deaths = {};

/** So long a program that died rests before it starts again; nothing for one that dies again and again. */
function restOf(file) {
  const lately = [...(deaths[file] ?? []), Date.now()].filter((time) => time > Date.now() - 60_000);
  deaths[file] = lately;
  return [0, 500, 1000, 2000, 4000][lately.length - 1];
}

/**
 * Starts a program of the client and resolves when it listens. One that dies is started again at its old address; one
 * that ended by itself before it listened has said why and ends everything.
 */
function run(file, args, again, door) {
  const child = spawn(process.execPath, ['--enable-source-maps', join(root, 'dist', file), ...args], {
    cwd: root,
    stdio: ['ignore', 'pipe', 'inherit', 'ipc', ...(door ? [door._handle.fd] : [])],
  });
  children.add(child);
  return new Promise((listens) => {
    let text = '';
    let listening = false;
    child.stdout.on('data', (chunk) => {
      const lines = (text + chunk).split('\n');
      text = lines.pop();
      for (const line of lines) {
        if (line.startsWith('{"address"')) {
          listening = true;
          listens(JSON.parse(line));
        } else console.log(line);
      }
    });
    child.on('close', (code) => {
      children.delete(child);
      if (stopping) return;
      if (code === 0 || (code !== null && !listening)) return stop(code);
      const rest = restOf(file);
      if (rest !== undefined) return void setTimeout(() => stopping || listens(again()), rest);
      console.error('云帆接连意外中断，现已停止。请看上面的错误；磁盘写满时，请先腾出空间。');
      stop(1);
    });
  });
}

const startService = (args) => run('service/main.js', args, () => startService(args));

/** Opens a port for a program that is about to take it over. Whoever knocks until then waits. */
const openDoor = (port) =>
  new Promise((opened) => {
    const door = createServer().once('error', () => opened(undefined));
    door.listen(port, '127.0.0.1', () => opened(door));
  });

async function startHost(args, port) {
  const again = async () => {
    // Windows hands no open ports on.
    const door = process.platform === 'win32' ? undefined : await openDoor(port);
    const next = stopping || run('host/main.js', [...at(), door ? '--held' : '--again'], again, door);
    door?.close();
    return next;
  };
  const at = () => [...args, '--port', String(port)];
  const started = await run('host/main.js', at(), again);
  port = started.port;
  return started;
}

/**
 * Known before the service listens, so that both programs can start at the same time. Mostly the same at every start,
 * so that other phones find the service again.
 */
const freePort = (wanted) =>
  new Promise((found) => {
    const probe = createServer().once('error', () => found(freePort(0)));
    probe.listen(wanted, '127.0.0.1', () => {
      const { port } = probe.address();
      probe.close(() => found(port));
    });
  });

/** Who started the shell that runs this very command; nothing when it is another kind of program. */
function aboveShell(pid) {
  const { stdout } = spawnSync('ps', ['-o', 'ppid=,args=', '-p', String(pid)], { encoding: 'utf8' });
  return Number(/^\s*(\d+) .* -c .*start\.mjs/.exec(stdout ?? '')?.[1]);
}

function isAlive(pid) {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

const hasScreen = process.platform !== 'linux' || !!(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);

/** Other users of this computer can read a program's arguments, but not this phone's files. */
function pageThatOpens(address) {
  const page = join(data, 'system', 'open.html');
  writeFileSync(page, `<!doctype html><script>location.replace("${address}")</script>`, { mode: 0o600 });
  return page;
}

function openBrowser(address) {
  const [command, ...args] =
    process.platform === 'darwin'
      ? ['open', pageThatOpens(address)]
      : process.platform === 'win32'
        ? // Only here are arguments one's own affair.
          ['rundll32', 'url.dll,FileProtocolHandler', address]
        : ['xdg-open', pageThatOpens(address)];
  const child = spawn(command, args, { detached: true, stdio: 'ignore' });
  child.on('error', () => {});
  child.unref();
}

/** Why a service that the settings name can't be used; whoever wrote them reads it here. */
async function complaintAbout(service, name = 'api.lumacast.test') {
  try {
    const reply = await fetch(`${service}/dns-query?type=16&name=${name}`, { signal: AbortSignal.timeout(8000) });
    const { Answer } = await reply.json().catch(() => ({}));
    return Array.isArray(Answer) && Answer.length > 0 ? undefined : '那里的程序不是云帆的服务';
  } catch (error) {
    const { code = '', message = '' } = error.cause ?? error;
    if (/CERT|SIGNED|ALTNAME/.test(code)) return `证书不受信任（${code}），可用环境变量 NODE_EXTRA_CA_CERTS 指明签发者`;
    if (code === 'ECONNREFUSED') return '那里没有程序在监听';
    return error.name === 'TimeoutError' ? '8 秒内没有回答' : code || message;
  }
}

const options = readOptions();
// Where nobody would see it, the person's own browser opens what leads outside.
const opensBrowser = options.open && hasScreen;
const given = readSettings(options.settings);
const invitation = readInvitation(options.invite);
const elsewhere = given.service ?? invitation.service;
const data = takeDirectory(options.data);
process.on('SIGINT', () => stop());
process.on('SIGTERM', () => stop());
process.on('SIGHUP', () => stop());
if (process.env.npm_lifecycle_event === 'start') {
  // npm passes a signal on only as far as its shell, which ends without telling this program.
  const { ppid } = process;
  const npm = aboveShell(ppid);
  setInterval(() => (process.ppid !== ppid || (npm && !isAlive(npm))) && stop(), 500).unref();
}

await installPackages();
const { build, buildHost, buildService } = await import('./build.mjs');
try {
  await (options.dev ? Promise.all([buildHost(), buildService()]) : build());
} catch (error) {
  fail(error.message);
}

const beside = Number(options.port) % 65535;
const port = elsewhere ? 0 : await freePort(beside && beside + 1);
const service = elsewhere ?? `http://127.0.0.1:${port}`;
// The service answers this phone, and no other user of the computer.
if (!elsewhere) process.env.LUMACAST_SERVICE_KEY = randomBytes(24).toString('hex');
const hostArgs = ['--data', data, '--service', service];
if (options.settings) hostArgs.push('--settings', resolve(options.settings));
if (invitation.agent) hostArgs.push('--agent', invitation.agent);
if (options.test) hostArgs.push('--test');
if (opensBrowser) hostArgs.push('--browser');
if (options.dev) hostArgs.push('--dev', root);
const serviceArgs = ['--port', String(port), '--data', join(data, 'service')];
if (options.test) serviceArgs.push('--test');

const [{ address }] = await Promise.all([
  startHost(hostArgs, options.port),
  elsewhere ? undefined : startService(serviceArgs),
]);
console.log(`云帆 ${address}`);
console.log(`服务 ${service}`);
if (opensBrowser) openBrowser(address);
// Settings with a way of their own to find servers know better.
if (elsewhere && !given.discovery) {
  const complaint = await complaintAbout(elsewhere);
  if (complaint) console.error(`服务 ${elsewhere} 无法使用：${complaint}`);
}
