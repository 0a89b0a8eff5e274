import { mkdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

const directory = join(dirname(dirname(fileURLToPath(import.meta.url))), '.cache');
const touchEvery = 2000;
const forgottenAfter = 15_000;

/** Locks of this process. */
const own = new Set();
process.once('exit', () => {
  for (const place of own) rmSync(place, { force: true });
});

/** A holder touches its lock while it lives; its number alone may long belong to another process. */
function isHeld(place) {
  try {
    if (own.has(place)) return true;
    if (Date.now() - statSync(place).mtimeMs > forgottenAfter) return false;
    const owner = Number(readFileSync(place, 'utf8'));
    // An empty lock is about to be filled.
    if (owner > 0) process.kill(owner, 0);
    return owner !== process.pid;
  } catch (error) {
    return error.code === 'EPERM';
  }
}

/** Answers the function that gives the lock back, or nothing while another living process has it. */
export function hold(place) {
  for (;;) {
    try {
      writeFileSync(place, String(process.pid), { flag: 'wx' });
      break;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
      if (isHeld(place)) return undefined;
      rmSync(place, { force: true });
    }
  }
  own.add(place);
  const touch = setInterval(() => {
    const now = new Date();
    try {
      utimesSync(place, now, now);
    } catch {}
  }, touchEvery).unref();
  return () => {
    clearInterval(touch);
    own.delete(place);
    rmSync(place, { force: true });
  };
}

/** Does the work while no other process does work of the same name. */
export async function locked(name, work) {
  mkdirSync(directory, { recursive: true });
  const place = join(directory, `${name}.lock`);
  let release = hold(place);
  while (!release) {
    await wait(50);
    release = hold(place);
  }
  try {
    return await work();
  } finally {
    release();
  }
}
