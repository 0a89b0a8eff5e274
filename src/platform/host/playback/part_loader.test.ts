/*
 * Runs the part loader, the kept files and the host streams against two local HTTP servers and a
 * fresh temporary directory for each test. The servers note each request in asked as server number
 * plus path, so '1/0' is path 0 at the second server. What a server answers to a segment is set in
 * answers, while the key is given whatever stands there. Paths ending in .ts get the plain film
 * and other segments the encrypted one, so asked shows which host was tried, in what order, and
 * what needed no request.
 */
import { createCipheriv } from 'node:crypto';
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { defaultSettings } from '../../contract/settings';
import { createHttpClient } from '../http/http_client';
import { DataDirectory } from '../storage/data_directory';
import { KeptFiles } from './kept_files';
import { PartLoader } from './part_loader';
import type { Part } from './playlist';
import { PublishedPlaylists } from './published_playlists';
import { HostStreams } from './streams';

const key = Buffer.alloc(16, 1);
const iv = Buffer.alloc(16, 2);
/** One box of 1000 bytes. */
const film = Buffer.concat([Buffer.from([0, 0, 3, 232]), Buffer.from('styp'), Buffer.alloc(992, 'film')]);
/**
 * Padding fills the 1000 bytes up to 1008, the next multiple of the 16 byte block.
 */
const cipher = createCipheriv('aes-128-cbc', key, iv);
const encrypted = Buffer.concat([cipher.update(film), cipher.final()]);

let directory: string;
let servers: Server[];
let hosts: string[];
let asked: string[];
/** How each host answers a segment. */
let answers: (number | 'never')[];

beforeEach(async () => {
  directory = await mkdtemp(join(tmpdir(), 'lumacast-'));
  asked = [];
  answers = [200, 200];
  servers = [0, 1].map((place) =>
    createServer((request, reply) => {
      asked.push(`${place}${request.url}`);
      const answer = answers[place]!;
      if (request.url === '/key') reply.end(key);
      else if (answer !== 'never') reply.writeHead(answer).end(request.url!.endsWith('.ts') ? film : encrypted);
    }),
  );
  // Port 0 lets the system choose a free port, so the addresses in hosts can be built only after
  // both servers listen.
  await Promise.all(servers.map((server) => new Promise<void>((done) => server.listen(0, '127.0.0.1', done))));
  hosts = servers.map((server) => `http://127.0.0.1:${(server.address() as AddressInfo).port}/`);
});
afterEach(async () => {
  // Closing alone leaves active requests open, such as those that 'never' leaves unanswered.
  for (const server of servers) server.close().closeAllConnections();
  // What a loader still keeps may come in between.
  await rm(directory, { recursive: true, maxRetries: 5 });
});

const keptFiles = (limit = 10_000) => new KeptFiles(join(directory, 'kept'), limit, 5_000);
/**
 * Each call gives a loader with empty memory over the same directory, which is how a test plays a
 * new start.
 */
const loader = (kept = keptFiles()) => new PartLoader(createHttpClient(new DataDirectory(directory)), kept);
const part = (path = '0'): Part => ({
  hosts,
  path,
  lasting: true,
  key: { place: { hosts, path: 'key', lasting: true }, iv },
});

test('a part is fetched and decrypted once, and is there after a new start', async () => {
  const first = loader();
  // The second call comes while the first is still running, so both wait on one entry in the
  // loader.
  const both = await Promise.all([first.load(part()), first.load(part())]);
  for (const bytes of both) expect(film.equals(bytes)).toBe(true);
  // The segment and its key are asked for at the same time, so the order in which they arrive is
  // not fixed.
  expect(asked.sort()).toEqual(['0/0', '0/key']);
  // The loader hands out the bytes without waiting for the disk, hence the polling.
  await expect.poll(() => readdir(join(directory, 'kept'))).toEqual([expect.not.stringContaining('.part')]);
  expect(film.equals(await loader().load(part()))).toBe(true);
  expect(asked).toHaveLength(2);
});

// The first text has no known box name in bytes 4 to 7. The second is a moof box whose length of
// 16 fits exactly; only the look inside it fails, where 'dama' is read as a length far beyond the
// 8 bytes there.
test.each([
  ['damaged', 'damaged'],
  ['damaged inside', '\0\0\0\u0010moofdamaged!'],
])('what was kept %s is fetched anew', async (_, bytes) => {
  const kept = keptFiles();
  await kept.write('0', Buffer.from(bytes));
  expect(film.equals(await loader(kept).load(part()))).toBe(true);
  await expect.poll(async () => film.equals((await kept.read('0'))!)).toBe(true);
});

test('what no player can make anything of comes from the other host the next time, and then from nobody', async () => {
  const one = loader();
  for (const from of ['0/0', '1/0']) {
    await one.load(part());
    expect(asked.filter((path) => !path.endsWith('key')).at(-1)).toBe(from);
    await one.refuse(part());
  }
  // Both hosts are now refused for this path, so none is left to ask and the load fails before any
  // request.
  await expect(one.load(part())).rejects.toMatchObject({ kind: 'bad_response' });
});

test('what a full disk cannot keep is played all the same, and that is told', async () => {
  const kept = keptFiles();
  // Only writing is replaced; the loader still looks on the disk first and finds nothing.
  kept.write = () => Promise.reject(Object.assign(new Error('no room'), { code: 'ENOSPC' }));
  const full = loader(kept);
  expect(film.equals(await full.load(part()))).toBe(true);
  // The waiting is itself the check: if nothing were told, the test would run into its time limit.
  await full.diskFull;
});

test('a host that fails is passed over, also the next time; a missing file does not speak against it', async () => {
  answers = [503, 200];
  const one = loader();
  await one.load(part('0'));
  await one.load(part('1'));
  expect(asked.filter((path) => !path.endsWith('key'))).toEqual(['0/0', '1/0', '1/1']);
  answers = [200, 404];
  await one.load(part('2'));
  await one.load(part('3'));
  // No key shows up here, because the first load already fetched it for both hosts. The second
  // host is still asked first for part 3, although it had just answered 404 for part 2.
  expect(asked.slice(-4)).toEqual(['1/2', '0/2', '1/3', '0/3']);
  answers = [500, 404];
  await expect(one.load(part('4'))).rejects.toMatchObject({ kind: 'bad_response' });
});

test('a request goes on for the one who still waits, and ends when nobody does', async () => {
  answers = ['never', 'never'];
  const one = loader();
  const [first, second] = [new AbortController(), new AbortController()];
  const loads = [first, second].map(({ signal }) => one.load(part(), { signal }).catch(({ kind }) => kind));
  await expect.poll(() => asked).toContain('0/0');
  const isOpen = () => new Promise<number>((done) => servers[0]!.getConnections((_, count) => done(count)));
  const before = await isOpen();
  first.abort();
  // The count of those who wait fell from 2 to 1, so the shared request stays open.
  expect(await isOpen()).toBe(before);
  second.abort();
  // Both wait on the same promise, so both get the same failure once the count reaches 0.
  expect(await Promise.all(loads)).toEqual(['cancelled', 'cancelled']);
  await expect.poll(isOpen).toBeLessThan(before);
});

test('the oldest go when there is too much, the largest never come, and a torn file is no file', async () => {
  // Two films make 2000 bytes. Reading 'a' leaves 'b' as the oldest, so when 'c' brings the sum to
  // 3000, 'b' goes and 2000 remain. The 6000 bytes of 'large' exceed the 5000 allowed for one file
  // and push nothing out.
  const kept = keptFiles(2_500);
  for (const name of ['a', 'b']) await kept.write(name, film);
  await kept.read('a');
  await kept.write('c', film);
  await kept.write('large', Buffer.alloc(6_000));
  const there = async (files: KeptFiles) =>
    Promise.all(['a', 'b', 'c', 'large'].map(async (name) => (await files.read(name)) !== undefined));
  expect(await there(kept)).toEqual([true, false, true, false]);
  // Each file now has 4 bytes where the list remembers 1000, and that difference alone makes read
  // give nothing.
  for (const file of await readdir(join(directory, 'kept'))) await writeFile(join(directory, 'kept', file), 'torn');
  expect(await there(kept)).toEqual([false, false, false, false]);
});

function streamsOf(data: DataDirectory, write?: () => Promise<void>): HostStreams {
  const http = createHttpClient(data);
  return new HostStreams(data, http, new PublishedPlaylists(http, defaultSettings), write);
}
/**
 * It names no content hosts, so its parts are not lasting: they are not kept on the disk and come
 * from the first server alone.
 */
const playlist = (name: string) => `#EXTM3U\n#EXTINF:4,\n${hosts[0]}${name}\n#EXT-X-ENDLIST\n`;

test('a film survives that its playlist is cleared away, also before it is on', async () => {
  const data = new DataDirectory(directory);
  const streams = streamsOf(data);
  const path = '/external/video_a.m3u8';
  await streams.keep(path, playlist('0.ts'));
  // The playlist was already understood when it was kept. With the file gone, the time known from
  // then counts as unchanged, so the open playlist is used again.
  await rm(data.resolve(path));
  expect(await streams.prepare(path)).toBe(film.length);
  await expect(streams.prepare('/external/video_b.m3u8')).rejects.toMatchObject({ kind: 'not_found' });
});

test('a film plays while the disk is too full for its playlist', async () => {
  const full = async () => Promise.reject(Object.assign(new Error('ENOSPC: no space left'), { code: 'ENOSPC' }));
  const data = new DataDirectory(directory);
  const streams = streamsOf(data, full);
  // A held playlist counts as changed at 0 both times, so the second text can show only because
  // keep replaces what is open.
  for (const name of ['0.ts', '1.ts']) {
    await streams.keep('/external/video_a.m3u8', playlist(name));
    expect(await streams.prepare('/external/video_a.m3u8')).toBe(film.length);
  }
  expect(asked).toEqual(['0/0.ts', '0/1.ts']);
});
