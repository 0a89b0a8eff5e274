import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { locked } from './lock.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`云帆需要 Node 20.19 或更新的版本，这里是 ${process.versions.node}。`);
  process.exit(2);
}

const endings = ['SIGINT', 'SIGTERM', 'SIGHUP'];
const isWindows = process.platform === 'win32';

/** Runs a command to its end, and answers whether it succeeded and what it said. */
function run(command, args, { env = {}, onStart, ...options } = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: root,
      env: { ...process.env, ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
      shell: isWindows,
      ...options,
    });
    onStart?.(child);
    let said = '';
    for (const output of [child.stdout, child.stderr])
      output.setEncoding('utf8').on('data', (text) => {
        said += text;
      });
    child.on('error', ({ message }) => resolve({ succeeded: false, said: `${message}\n` }));
    child.on('close', (code) => resolve({ succeeded: code === 0, said }));
  });
}

const succeeds = (command, ...args) => spawnSync(command, args, { stdio: 'ignore' }).status === 0;

/** Installs Debian's packages where there are any and this user may; answers whether it worked. */
async function installFromDebian(...packages) {
  const isRoot = process.getuid?.() === 0;
  if (!succeeds('apt-get', '--version') || !(isRoot || succeeds('sudo', '-n', 'true'))) return false;
  console.error(`正在安装 ${packages.join(' ')}…`);
  const apt = async (...args) => {
    const [command, ...rest] = [...(isRoot ? [] : ['sudo', '-n']), 'apt-get', '-y', '-q', ...args];
    const { succeeded, said } = await run(command, rest, { env: { DEBIAN_FRONTEND: 'noninteractive' } });
    if (!succeeded) process.stderr.write(said);
    return succeeded;
  };
  return (await apt('update')) && apt('install', '--no-install-recommends', ...packages);
}

/** What npm says of the packages that are there. */
const installed = 'node_modules/.package-lock.json';

const packagesOf = (place) => {
  try {
    return JSON.parse(readFileSync(join(root, place), 'utf8')).packages;
  } catch {
    return undefined;
  }
};

/**
 * What npm has to do so that the packages are those that this version and this machine need; nothing when they are.
 * When they were installed says nothing: files that are unpacked bring their own times.
 */
function missingStep() {
  const there = packagesOf(installed);
  const fits = ({ os = [process.platform], cpu = [process.arch] }) =>
    os.includes(process.platform) && cpu.includes(process.arch);
  if (!there || !Object.values(there).every(fits)) return ['ci'];
  const { '': _, ...wanted } = packagesOf('package-lock.json');
  const isThere = ([name, { version, optional }]) => (there[name] ? there[name].version === version : optional);
  return Object.entries(wanted).every(isThere) ? undefined : ['install', '--no-save'];
}

/** A network that swallows everything is told from a slow one by its first answer. */
const firstAnswerWithin = 60_000;

/** Runs npm; it ends with this program, and everything that it has started too. Answers why it failed, if it did. */
async function npm(...args) {
  let breakOff;
  let isSilent = false;
  const leave = () => process.exit(130);
  const onStart = (child) => {
    breakOff = () => {
      try {
        if (isWindows) child.kill();
        else process.kill(-child.pid, 'SIGKILL');
      } catch {}
    };
    process.once('exit', breakOff);
    for (const signal of endings) process.once(signal, leave);
    const silence = setTimeout(() => {
      isSilent = true;
      breakOff();
    }, firstAnswerWithin);
    child.stderr.on('data', (text) => /http fetch GET \d/.test(text) && clearTimeout(silence));
    child.on('close', () => clearTimeout(silence));
  };
  // npm itself waits five minutes for each package, three times.
  const patience = ['--fetch-timeout=60000', '--fetch-retries=1', '--loglevel=http'];
  const { succeeded, said } = await run('npm', [...args, '--no-fund', '--no-audit', ...patience], {
    onStart,
    detached: !isWindows,
  });
  process.off('exit', breakOff);
  for (const signal of endings) process.off(signal, leave);
  if (/ENOSPC/.test(said)) {
    // It left out what had no room, and may be content: without its list the next start begins anew.
    rmSync(join(root, installed), { force: true });
    return '磁盘已满，请腾出空间后重试。';
  }
  if (succeeded) return undefined;
  process.stderr.write(said.replace(/^npm http .*\n/gm, ''));
  return isSilent ? '网络没有任何回答，请检查网络后重试。' : '请检查网络后重试。';
}

/** Installs the packages when there are none, or when others are needed than those that are there. */
export async function installPackages() {
  if (!missingStep()) return;
  await locked('packages', async () => {
    const step = missingStep();
    if (!step) return;
    console.error('正在安装依赖，第一次需要一两分钟…');
    const failure = await npm(...step);
    if (!failure && !missingStep()) return;
    console.error(`依赖安装失败。${failure ?? ''}`);
    process.exit(1);
  });
}

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome.exe', 'msedge.exe'];
const places = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ...[process.env.PROGRAMFILES, process.env['PROGRAMFILES(X86)'], process.env.LOCALAPPDATA]
    .filter(Boolean)
    .flatMap((folder) => [
      join(folder, 'Google/Chrome/Application/chrome.exe'),
      join(folder, 'Microsoft/Edge/Application/msedge.exe'),
    ]),
];

/** The browser that scenarios run in: the one that `CHROMIUM` names, or the first that this machine has. */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const onPath = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)));
  return [...onPath, ...places].find((place) => existsSync(place));
}

const hasChineseFont = () => {
  const { status, stdout } = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' });
  return process.platform !== 'linux' || (status === 0 && stdout.trim() !== '');
};

/** Brings the browser and a Chinese font, where this user may install them. */
export async function installBrowser() {
  const missing = [...(findBrowser() ? [] : ['chromium']), ...(hasChineseFont() ? [] : ['fonts-noto-cjk'])];
  if (missing.length > 0) await locked('browser', () => installFromDebian(...missing));
  if (!findBrowser())
    console.error('浏览器场景需要 Chromium：请安装 Chromium 或 Chrome，或用环境变量 CHROMIUM 指明它的位置。');
  if (!hasChineseFont()) console.error('没有中文字体，截图里的文字会显示为方框：请安装 fonts-noto-cjk。');
}
