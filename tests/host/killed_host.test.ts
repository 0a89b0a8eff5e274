/*
 * Kills real host processes in the middle of their work and checks what the next one finds on the
 * disk. All hosts here share one data folder, which outlives them and is removed only at the end.
 * A client in this process talks to each host over a WebSocket link, with the cookie that the host
 * hands out on the first visit.
 */
import { randomBytes } from 'node:crypto';
import { mkdtemp, readdir, readFile, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { startProgram } from '../support/program';

let data: string;
beforeAll(async () => {
  data = await mkdtemp(join(tmpdir(), 'lumacast-killed-'));
});
afterAll(() => rm(data, { recursive: true }));

/** A client over its link to a host of its own, as a browser has it. */
async function startClient() {
  const program = await startProgram('host', ['--data', data]);
  const { origin, host } = new URL(program.said.address);
  const cookie = (await fetch(program.said.address)).headers.getSetCookie()[0]!.split(';')[0]!;
  // Browsers send the origin and the cookie by themselves, but ws has to be given both. The stub
  // must be in place before PageLink is made.
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        super(address, { origin, headers: { cookie } });
        // Node throws an error event that nobody listens to, and killing the host makes such
        // errors likely.
        this.on('error', () => {});
      }
    },
  );
  const link = new PageLink(`ws://${host}/_host/link`);
  installHost(link.host);
  return { link, program };
}

it('crash reports are whole whenever the host is killed, and those on the disk stay', async () => {
  const documents = join(data, 'documents');
  let before: string[] = [];
  for (let round = 0; round < 8; round++) {
    const { link, program } = await startClient();
    const reports = new CrashReportService();
    await reports.initialize(async () => false);
    // However slow the machine is, there is something on the disk that must stay.
    await reports.recordError(`${round}: first`);
    let isRunning = true;
    // Reports are not awaited, so several can be under way when the host dies.
    const failing = (async () => {
      for (let count = 0; isRunning; count++) {
        void reports.recordError(`${round}: ${count}`);
        await wait(1);
      }
    })();
    // Waits 0, 7, 14 and up to 49 ms, so the kill falls at different points of the writing.
    await wait(round * 7);
    await program.kill();
    // Without this the loop would never end, and awaiting it below would hang.
    isRunning = false;
    link.close();
    await failing;
    // A missing file counts as no reports, but a half-written one fails in JSON.parse.
    const content = await readFile(join(documents, 'pending_crash_reports.json'), 'utf8').catch(() => '[]');
    const after = (JSON.parse(content) as { message: string }[]).map(({ message }) => message);
    // The survivors must open the new list in their old order. If 100 were there and 10 new ones
    // came, 90 must remain: min(100, 100 - 10). With 30 before and 10 new, all 30 must remain.
    const kept = before.filter((message) => after.includes(message));
    expect(after.slice(0, kept.length)).toEqual(kept);
    // Only newer ones push the oldest out.
    expect(kept).toHaveLength(Math.min(before.length, 100 - (after.length - kept.length)));
    before = after;
  }
  expect(before.length).toBeGreaterThan(0);

  // What the killed programs were writing goes once nobody can be writing it any more.
  const old = new Date(Date.now() - 3_600_000);
  for (const name of await readdir(documents)) await utimes(join(documents, name), old, old);
  const { link, program } = await startClient();
  link.close();
  await program.kill();
  expect((await readdir(documents)).filter((name) => name.endsWith('.part'))).toEqual([]);
});

it('a page that slept through a hundred starts is let in again', async () => {
  const first = await startProgram('host', ['--data', data]);
  const cookie = (await fetch(first.said.address)).headers.getSetCookie()[0]!.split(';')[0]!;
  await first.kill();
  const place = join(data, 'system/tokens');
  const starts = Array.from({ length: 100 }, () => randomBytes(24).toString('hex'));
  // Puts a hundred other tokens ahead of what the file held, as if the page had missed that many
  // starts.
  await writeFile(place, [...starts, await readFile(place, 'utf8')].join('\n'));
  const later = await startProgram('host', ['--data', data, '--port', String(first.said.port)]);
  expect((await fetch(new URL('/', later.said.address), { headers: { cookie } })).status).toBe(200);
  await later.kill();
});
