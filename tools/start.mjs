import { spawn } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { installPackages, root } from './setup.mjs';

function readOptions() {
  const options = {
    open: { type: 'boolean', default: true },
    port: { type: 'string', default: '4180' },
    data: { type: 'string', default: join(root, '.data') },
    settings: { type: 'string' },
    test: { type: 'boolean', default: false },
    dev: { type: 'boolean', default: false },
  };
  try {
    const { values } = parseArgs({ options, allowNegative: true });
    if (!/^\d{1,5}$/.test(values.port)) throw new Error(`--port ${values.port}`);
    return values;
  } catch (error) {
    console.error(`npm start -- [--no-open] [--port N] [--data DIR] [--settings FILE]\n${error.message}`);
    process.exit(2);
  }
}

const children = new Set();
let stopping = false;

function stop(code = 0) {
  if (stopping) return;
  stopping = true;
  for (const child of children) child.kill('SIGTERM');
  setTimeout(() => process.exit(code), 2000).unref();
  if (children.size === 0) process.exit(code);
  for (const child of children) child.on('close', () => children.size === 0 && process.exit(code));
}

/** Starts a program of the client and waits for the line in which it says where it listens. */
function run(file, args, onEnd) {
  const child = spawn(process.execPath, ['--enable-source-maps', join(root, 'dist', file), ...args], {
    cwd: root,
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  children.add(child);
  return new Promise((listening) => {
    let text = '';
    child.stdout.on('data', (chunk) => {
      text += chunk;
      for (let end = text.indexOf('\n'); end >= 0; end = text.indexOf('\n')) {
        const line = text.slice(0, end);
        text = text.slice(end + 1);
        if (line.startsWith('{"address"')) listening(JSON.parse(line));
        else console.log(line);
      }
    });
    child.on('close', (code) => {
      children.delete(child);
      if (!stopping) onEnd(code);
    });
  });
}

async function main() {
  const options = readOptions();
  await installPackages();
  const { build, buildHost, buildService } = await import('./build.mjs');
  await (options.dev ? Promise.all([buildHost(), buildService()]) : build());
  mkdirSync(options.data, { recursive: true });

  process.on('SIGINT', () => stop());
  process.on('SIGTERM', () => stop());

  const servicePort = { value: 0 };
  const startService = async () => {
    const started = await run(
      'service/main.js',
      [
        ...['--port', String(servicePort.value), '--data', join(options.data, 'service')],
        ...(options.test ? ['--quiet', '--code', '246810'] : []),
      ],
      again(startService, '服务'),
    );
    servicePort.value = Number(new URL(started.address).port);
    return started.address;
  };
  const service = await startService();

  const hostPort = { value: Number(options.port) };
  const startHost = async () => {
    const args = ['--port', String(hostPort.value), '--data', resolve(options.data), '--service', service];
    if (options.settings) args.push('--settings', resolve(options.settings));
    if (options.test) args.push('--test');
    if (options.open) args.push('--browser');
    const started = await run('host/main.js', args, again(startHost, '手机'));
    hostPort.value = started.port;
    return started.address;
  };
  const address = await startHost();
  console.log(`云帆 ${address}`);
  console.log(`服务 ${service}`);
  if (options.open) openBrowser(address);
}

/** A program that dies is started again at its old address; one that dies at once, over and over, ends everything. */
function again(start, name) {
  const began = Date.now();
  return (code) => {
    if (code === 0) return stop();
    if (Date.now() - began < 1000) {
      console.error(`${name}无法启动（${code}）`);
      return stop(1);
    }
    start();
  };
}

function openBrowser(address) {
  const [command, ...args] =
    process.platform === 'darwin'
      ? ['open', address]
      : process.platform === 'win32'
        ? ['rundll32', 'url.dll,FileProtocolHandler', address]
        : ['xdg-open', address];
  const child = spawn(command, args, { detached: true, stdio: 'ignore' });
  child.on('error', () => {});
  child.unref();
}

if (process.argv[1] && resolve(process.argv[1]) === fileURLToPath(import.meta.url)) await main();
