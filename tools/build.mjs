import { existsSync, mkdirSync, readdirSync, renameSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** The newest change below some files and folders. */
function newest(...paths) {
  let time = 0;
  const look = (path) => {
    const found = statSync(path, { throwIfNoEntry: false });
    if (!found) return;
    time = Math.max(time, found.mtimeMs);
    if (found.isDirectory()) for (const name of readdirSync(path)) look(join(path, name));
  };
  for (const path of paths) look(join(root, path));
  return time;
}

const isFresh = (stamp, sources) => {
  const place = join(root, 'dist', stamp);
  return existsSync(place) && statSync(place).mtimeMs >= newest(...sources);
};

function mark(stamp, started) {
  const place = join(root, 'dist', stamp);
  writeFileSync(place, '');
  utimesSync(place, started, started);
}

/** Bundles a program that runs in Node; its packages stay where they are installed. */
async function bundleForNode(name, sources, input) {
  if (isFresh(`.${name}`, [...sources, 'package.json', 'tools/build.mjs'])) return;
  const started = new Date();
  const { rolldown } = await import('rolldown');
  const bundle = await rolldown({
    input,
    platform: 'node',
    external: (id) => !/^(\.|\/|@\/|[A-Za-z]:)/.test(id),
    resolve: { alias: { '@': join(root, 'src') } },
    logLevel: 'warn',
  });
  const { output } = await bundle.generate({
    format: 'esm',
    sourcemap: true,
    chunkFileNames: 'shared/[name]-[hash].js',
  });
  await bundle.close();
  // Renamed into place, since a running client or test may be reading the old file.
  for (const { fileName, type, ...file } of output) {
    const place = join(root, 'dist', name, fileName);
    mkdirSync(dirname(place), { recursive: true });
    writeFileSync(`${place}.${process.pid}`, type === 'chunk' ? file.code : file.source);
    renameSync(`${place}.${process.pid}`, place);
  }
  mark(`.${name}`, started);
}

/** The host and its worker threads, each worker a file of its own. */
export async function buildHost() {
  const input = { main: join(root, 'src/platform/host/main.ts') };
  const workers = join(root, 'src/platform/host/workers');
  for (const name of existsSync(workers) ? readdirSync(workers) : [])
    if (name.endsWith('_worker.ts')) input[`workers/${name.slice(0, -3)}`] = join(workers, name);
  await bundleForNode('host', ['src/platform', 'src/core', 'src/domain'], input);
}

export const buildService = () =>
  bundleForNode('service', ['service', 'src/domain'], { main: join(root, 'service/main.ts') });

export async function buildPage() {
  const sources = ['src', 'assets', 'index.html', 'vite.config.ts', 'package.json'];
  if (isFresh('.page', sources)) return;
  const started = new Date();
  const { build } = await import('vite');
  await build({ root, logLevel: 'warn' });
  mark('.page', started);
}

export const build = () => Promise.all([buildHost(), buildService(), buildPage()]);

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await build();
