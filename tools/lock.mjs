import { spawnSync } from 'node:child_process';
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

/** What a process was started with; empty where nobody can tell. */
function commandOf(pid) {
  try {
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8');
  } catch {
    return spawnSync('ps', ['-o', 'args=', '-p', String(pid)], { encoding: 'utf8' }).stdout ?? '';
  }
}

/**
 * A holder touches its lock while it runs. One that was only suspended still has it; the number of one that is gone
 * may long belong to another program.
 */
function isHeld(place) {
  try {
    if (own.has(place)) return true;
    const isForgotten = Date.now() - statSync(place).mtimeMs > forgottenAfter;
    const owner = Number(readFileSync(place, 'utf8'));
    // An empty lock is about to be filled.
    if (owner > 0) process.kill(owner, 0);
    return owner !== process.pid && (!isForgotten || (owner > 0 && /tools.[a-z]+\.mjs/.test(commandOf(owner))));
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
  const place = join(directory, `${name}.lock`);
  let release;
  try {
    mkdirSync(directory, { recursive: true });
    release = hold(place);
  } catch (error) {
    console.error(`云帆的目录无法写入，不能在这里安装或构建：${error.message}`);
    process.exit(2);
  }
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
