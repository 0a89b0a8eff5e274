import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

const directory = join(dirname(dirname(fileURLToPath(import.meta.url))), '.cache');
const abandonedAfter = 15 * 60_000;

const alive = (id) => {
  try {
    process.kill(id, 0);
    return true;
  } catch (error) {
    return error.code === 'EPERM';
  }
};

/** Does the work while no other process does work of the same name; a lock whose process died counts for nothing. */
export async function locked(name, work) {
  mkdirSync(directory, { recursive: true });
  const place = join(directory, `${name}.lock`);
  for (;;) {
    try {
      writeFileSync(place, String(process.pid), { flag: 'wx' });
      break;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    const found = statSync(place, { throwIfNoEntry: false });
    if (!found) continue;
    // An empty file is one that its owner is about to fill.
    const owner = Number(readFileSync(place, { encoding: 'utf8', flag: 'a+' }));
    const age = Date.now() - found.mtimeMs;
    if (age > abandonedAfter || (owner > 0 ? !alive(owner) : age > 1000)) rmSync(place, { force: true });
    else await wait(50);
  }
  const release = () => rmSync(place, { force: true });
  process.once('exit', release);
  try {
    return await work();
  } finally {
    process.off('exit', release);
    release();
  }
}
