/*
 * Starts the whole program from the command line, as a user would, and watches its output, its
 * exit code and the addresses it names. Each run gets a fresh data folder and is noted in a list,
 * so that whatever a test leaves running is ended before the folder goes. A run counts as started
 * once it has printed the addresses of the client and the service. The tests then end it, kill its
 * parts or give it wrong arguments.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { root } from '../../tools/setup.mjs';

let data: string;
let started: ChildProcess[];

beforeEach(async () => {
  data = await mkdtemp(join(tmpdir(), 'lumacast-start-'));
  started = [];
});

afterEach(async () => {
  // A process that a test has ended already is left alone, and the rest are asked to stop. Waiting
  // for all of them keeps the folder in place while they still write.
  for (const one of started) if (one.exitCode === null) one.kill('SIGTERM');
  await Promise.all(started.map(ended));
  // The service has its last word after it has stopped answering.
  await rm(data, { recursive: true, maxRetries: 20 });
});

/**
 * A child ended by a signal has no exit code but a signal code. Looking at both avoids waiting for
 * an exit event that has already passed; the answer is then null.
 */
const ended = (child: ChildProcess) =>
  child.exitCode === null && child.signalCode === null
    ? new Promise<number | null>((resolve) => child.on('exit', resolve))
    : child.exitCode;

interface Started {
  process: ChildProcess;
  client: string;
  service: string;
}

function run([command, ...first]: string[], ...args: string[]) {
  // The test's own arguments come last: ['npm', 'start', '--'] with '--port', '0' runs npm start
  // -- --no-open --data <folder> --port 0. A test that passes --data itself thus gives it twice,
  // and its own is the later one.
  const child = spawn(command!, [...first, '--no-open', '--data', data, ...args], { cwd: root });
  started.push(child);
  const said = { out: '', errors: '' };
  child.stdout.on('data', (chunk) => {
    said.out += chunk;
  });
  child.stderr.on('data', (chunk) => {
    said.errors += chunk;
  });
  return { child, said };
}

const start = (...args: string[]) => run([process.execPath, 'tools/start.mjs'], ...args);

const running = (...args: string[]): Promise<Started> => listening(start(...args));

async function listening({ child, said }: ReturnType<typeof run>): Promise<Started> {
  // Waits for the line break as well, so an address is never read half-printed. Errors are
  // included so that a start that fails shows its words in the failed check.
  await expect.poll(() => said.out + said.errors, { timeout: 60_000 }).toMatch(/服务 http.*\n/);
  const [, client, service] = said.out.match(/^云帆 (\S+)\n服务 (\S+)\n/m)!;
  return { process: child, client: client!, service: service! };
}

const answers = async (address: string) => {
  try {
    return (await fetch(address)).status;
  } catch {
    return 'nobody';
  }
};

async function firstPage(client: string): Promise<string> {
  // The first visit only fetches the cookie, cut before its attributes: "a=b; Path=/" becomes
  // "a=b".
  const cookie = (await fetch(client)).headers.getSetCookie()[0]!.split(';')[0]!;
  return (await fetch(new URL('/', client), { headers: { cookie } })).text();
}

describe('npm start', () => {
  it('takes a free port for a busy one, and ends every program with itself', async () => {
    // Answers 418, so a client address that led here by mistake could not pass for the expected
    // 200.
    const busy = createServer((_, response) => response.writeHead(418).end());
    await new Promise<void>((resolve) => busy.listen(0, '127.0.0.1', resolve));
    const { port } = busy.address() as AddressInfo;
    const { process, client, service } = await running('--port', String(port));
    busy.close();
    expect(new URL(client).port).not.toBe(String(port));
    expect([await answers(client), await answers(`${service}/status`)]).toEqual([200, 200]);
    process.kill('SIGINT');
    expect(await ended(process)).toBe(0);
    // Asked once and without polling: when the starter has exited, its programs must be gone
    // already.
    expect([await answers(client), await answers(`${service}/status`)]).toEqual(['nobody', 'nobody']);
  }, 90_000);

  it.runIf(process.platform !== 'win32')(
    'leaves no program behind when npm is ended or killed',
    async () => {
      // SIGKILL can't be caught, so npm has no chance to pass it on, and the programs must still
      // come to an end. Nobody waits for them here, hence the polling.
      for (const signal of ['SIGTERM', 'SIGKILL'] as const) {
        const { process: npm, client, service } = await listening(run(['npm', 'start', '--'], '--port', '0'));
        npm.kill(signal);
        const both = async () => [await answers(client), await answers(`${service}/status`)];
        await expect.poll(both, { timeout: 10_000 }).toEqual(['nobody', 'nobody']);
      }
    },
    90_000,
  );

  it.runIf(process.platform === 'linux')(
    'brings a killed program back at its address, where whoever knocks too early waits',
    async () => {
      const { process: parent, client, service } = await running('--port', '0');
      // Linux lists the direct children of a process here, as numbers with spaces between them.
      const place = `/proc/${parent.pid}/task/${parent.pid}/children`;
      const alive = async () => (await readFile(place, 'utf8')).trim().split(' ').map(Number);
      const programs = await alive();
      expect(programs).toHaveLength(2);
      for (const program of programs) process.kill(program, 'SIGKILL');
      // An empty list reads as [0], because Number('') is 0. The check for numbers above zero
      // drops it.
      const isNew = async () => (await alive()).filter((one) => one > 0 && !programs.includes(one)).length;
      // Looks every 5 ms, so that the next request arrives while the new program may still be
      // starting.
      await expect.poll(isNew, { interval: 5, timeout: 10_000 }).toBe(2);
      // Asked only once: a request that comes too early must be held until the client is ready,
      // not refused.
      expect(await answers(client)).toBe(200);
      await expect.poll(() => answers(`${service}/status`), { timeout: 10_000 }).toBe(200);
    },
    90_000,
  );

  it.runIf(process.platform === 'linux')(
    'ends with words when a program dies again and again',
    async () => {
      const command = start('--port', '0');
      const { process: parent } = await listening(command);
      const place = `/proc/${parent.pid}/task/${parent.pid}/children`;
      const killAll = async () => {
        // When the parent is gone its list can't be read, and the empty text becomes 0. That must
        // be skipped, because a signal to process 0 goes to the test's own process group.
        for (const one of (await readFile(place, 'utf8').catch(() => '')).trim().split(' '))
          if (Number(one) > 0) process.kill(Number(one), 'SIGKILL');
        return parent.exitCode;
      };
      // Each poll kills whatever runs at that moment, so replacements die too until the parent
      // gives up with exit code 1.
      await expect.poll(killAll, { timeout: 60_000 }).toBe(1);
      expect(command.said.errors).toContain('云帆接连意外中断，现已停止。');
    },
    90_000,
  );

  it('points the client at the service that the settings name', async () => {
    const settings = join(data, 'settings.json');
    await writeFile(settings, '{"service": "https://service.example", "request": {"host": "api.service.example"}}');
    const { client, service } = await running('--port', '0', '--settings', settings);
    expect(service).toBe('https://service.example');
    const page = await firstPage(client);
    expect(page).toContain('"host":"api.service.example"');
    expect(page).toContain('"resolvers":["https://service.example/dns-query"]');
  }, 90_000);

  it('accepts an invitation as the client copies it', async () => {
    // The address stands behind other words, as in a message that was passed on, and has to be
    // picked out of them.
    const link = '一起来看 https://service.example/invite?agent=610001';
    const { client, service } = await running('--port', '0', '--invite', link);
    expect(service).toBe('https://service.example');
    expect(await firstPage(client)).toContain('"installChannel":{"tid":"0","agent":"610001"}');
  }, 90_000);

  // In turn: a port that is no number, one above 65535, a misspelt option, an invitation without
  // an agent, a missing file, a file that isn't JSON, and a file where a folder belongs.
  it.each([
    ['--port', 'abc'],
    ['--port', '99999'],
    ['--prot', '1'],
    ['--invite', 'https://service.example/'],
    ['--settings', '/no/such/file'],
    ['--settings', join(root, 'README.md')],
    ['--data', join(root, 'package.json')],
  ])('says in a line or two what is wrong with %s %s', async (...args) => {
    const { child, said } = start(...args);
    expect(await ended(child)).toBe(2);
    expect(said.out).toBe('');
    expect(said.errors.trim().split('\n').length).toBeLessThan(3);
    // For the wrong ports and the misspelt option the message must name the option, and for the
    // others the value that was given.
    expect(said.errors).toContain(args[0] === '--port' || args[0] === '--prot' ? args[0] : args[1]);
  });

  it('names the setting that is wrong, and leaves nothing running', async () => {
    const settings = join(data, 'settings.json');
    await writeFile(settings, '{"request": {"hots": "x"}}');
    const { child, said } = start('--port', '0', '--settings', settings);
    expect(await ended(child)).toBe(2);
    // The whole text is compared, so the message must give the file and the full path of the wrong
    // key, and nothing else may be printed as an error.
    expect(said.errors).toBe(`设置文件无法使用：${settings}：settings.request.hots is not a setting\n`);
  }, 90_000);
});
