import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join, relative, sep } from 'node:path';
import { pathToFileURL } from 'node:url';
import { locked } from './lock.mjs';
import { root } from './setup.mjs';

const isTest = (name) => /\.(test|spec)\.tsx?$/.test(name);

/** Names the state of some files and folders. Which of them is newer says nothing: an archive brings its own times. */
function stateOf(paths, leftOut) {
  const state = createHash('sha256');
  const look = (path) => {
    const found = statSync(path, { throwIfNoEntry: false });
    if (!found || leftOut.includes(path) || isTest(path)) return;
    if (found.isDirectory()) for (const name of readdirSync(path).sort()) look(join(path, name));
    else state.update(`${relative(root, path)} ${found.size} ${found.mtimeMs}\n`);
  };
  for (const path of paths) look(path);
  return state.digest('hex');
}

/** Builds one part of the client unless its sources are those that it was built from; one process at a time. */
async function part(name, { sources, leftOut = [] }, make) {
  const places = (paths) => paths.map((path) => join(root, path));
  const stamp = join(root, 'dist', `.${name}`);
  const now = () => stateOf(places([...sources, 'package.json', 'tools/build.mjs']), places(leftOut));
  const isFresh = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === now();
  if (isFresh()) return;
  await locked(`build-${name}`, async () => {
    if (isFresh()) return;
    const builtFrom = now();
    await make(join(root, 'dist', name));
    writeFileSync(stamp, builtFrom);
  });
}

/** Puts a file in place at once: a running client may be reading the old one. */
function put(place, content) {
  mkdirSync(dirname(place), { recursive: true });
  writeFileSync(`${place}.new`, content);
  renameSync(`${place}.new`, place);
}

/** Bundles a program that runs in Node; its packages stay where they are installed. */
async function bundleForNode(directory, input) {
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
  for (const file of output) put(join(directory, file.fileName), file.type === 'chunk' ? file.code : file.source);
}

/** The host, its worker threads, and the script that it puts into embedded pages, each a file of its own. */
export const buildHost = () =>
  part('host', { sources: ['src/platform', 'src/core', 'src/domain'], leftOut: ['src/platform/page'] }, (directory) => {
    const input = {
      main: join(root, 'src/platform/host/main.ts'),
      'workers/guest_script': join(root, 'src/platform/guest/guest_script.ts'),
    };
    const workers = join(root, 'src/platform/host/workers');
    for (const name of existsSync(workers) ? readdirSync(workers) : [])
      if (name.endsWith('_worker.ts')) input[`workers/${name.slice(0, -3)}`] = join(workers, name);
    return bundleForNode(directory, input);
  });

export const buildService = () =>
  part(
    'service',
    { sources: ['service', 'src/domain', 'src/platform/host/storage'], leftOut: ['service/media'] },
    (directory) => bundleForNode(directory, { main: join(root, 'service/main.ts') }),
  );

const filesBelow = (directory) =>
  readdirSync(directory, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(directory, join(entry.parentPath, entry.name)));

/** Tests that start the client say what they are in this variable, and packages would build for them. */
async function inProduction(work) {
  const { NODE_ENV } = process.env;
  process.env.NODE_ENV = 'production';
  try {
    await work();
  } finally {
    if (NODE_ENV === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = NODE_ENV;
  }
}

const buildPage = () =>
  part(
    'page',
    {
      sources: ['src', 'assets', 'index.html', 'vite.config.ts', 'tools/css_constants.mjs'],
      leftOut: ['src/platform/host'],
    },
    async (directory) => {
      const { build } = await import('vite');
      const beside = `${directory}.new`;
      await inProduction(() => build({ root, logLevel: 'warn', build: { outDir: beside, emptyOutDir: true } }));
      const files = filesBelow(beside);
      for (const file of [...files.filter((one) => one !== 'index.html'), 'index.html']) {
        mkdirSync(dirname(join(directory, file)), { recursive: true });
        renameSync(join(beside, file), join(directory, file));
      }
      rmSync(beside, { recursive: true });
      // A page that is still open may yet ask for code of the build before.
      const current = new Set(files);
      const yesterday = Date.now() - 24 * 3_600_000;
      for (const file of filesBelow(directory).filter((one) => !current.has(one)))
        if (!file.startsWith(`_code${sep}`) || statSync(join(directory, file)).mtimeMs < yesterday)
          rmSync(join(directory, file));
    },
  );

/** The parts of the screens, each on a page of its own; only tests and people who work on them open it. */
export const buildKit = () =>
  part(
    'kit',
    { sources: ['src', 'tests/kit', 'tools/css_constants.mjs'], leftOut: ['src/platform/host'] },
    async (directory) => {
      const { build } = await import('vite');
      const configFile = join(root, 'tests/kit/vite.config.ts');
      await build({ configFile, logLevel: 'warn', build: { outDir: directory, emptyOutDir: true } });
    },
  );

export const build = () => Promise.all([buildHost(), buildService(), buildPage()]);

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await build();
