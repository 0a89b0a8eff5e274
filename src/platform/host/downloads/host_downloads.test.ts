/*
 * Exercises the download queue end to end: a real host runs in process against a service whose
 * door can delay, fail or cut requests and tell which ones arrived. The tests share one client, so
 * each starts by clearing rules and requests, emptying the queue and naming the servers again.
 * Most hold a chosen segment back to catch a film half way, then pause, remove or restart and look
 * at the queue, the disk and the requests. The last one brings its own server, to break off ranges
 * at exact places.
 */
import { createCipheriv, randomBytes } from 'node:crypto';
import { readdir, readFile, stat } from 'node:fs/promises';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { longVideos } from '../../../../service/content';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import {
  DownloadState,
  type Downloads,
  type NewDownload,
  usualDownloadSettings,
  type VideoDownloadTask,
} from '../../contract/downloads';
import type { Fault } from '../../contract/faults';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
// The order matters: rules go first, so that no delay from the test before slows the removal, and
// the servers are named last, because a restarted host has none and would fetch nothing.
beforeEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
  const tasks = await list();
  await downloads().remove(tasks.map(({ id }) => id));
  await configure();
});

/**
 * Looked up at each call instead of being kept, so that it follows `client.host` across restarts.
 */
const downloads = (): Downloads => client.host.modules.downloads;
const configure = () => {
  const server = `${client.service}/`;
  return downloads().configure({ servers: { playlists: [server], segments: [server] } });
};

async function listen(listener: RequestListener): Promise<Server> {
  const server = createServer(listener);
  // Port 0 lets the system choose a free one, which `addressOf` reads back.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  return server;
}
const addressOf = (server: Server) => `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

/** The queue as it stands now. */
async function list(): Promise<VideoDownloadTask[]> {
  // `watch` hands over the present queue at once and then waits for changes. Aborting inside the
  // first call ends that loop, so the promise resolves with a single snapshot.
  const heard = new AbortController();
  let tasks: VideoDownloadTask[] = [];
  const onChange = (now: VideoDownloadTask[]) => {
    tasks = now;
    heard.abort();
  };
  await downloads().watch({ signal: heard.signal, onChange });
  return tasks;
}
const taskOf = async (id: string) => (await list()).find((task) => task.id === id);
const reaches = (id: string, code: number) =>
  vi.waitFor(async () => expect((await taskOf(id))?.state_code).toBe(code), { timeout: 20_000, interval: 20 });
/**
 * Matching by inclusion finds the cover, the finished `hls_` directory and a half gathered `part_`
 * directory alike, so an empty answer means that none of them is left.
 */
const filesOf = async (id: string) => {
  const places = ['external', 'temporary'].map((name) => readdir(join(client.data, name)));
  return (await Promise.all(places)).flat().filter((name) => name.includes(id));
};

/**
 * The three shortest films, in rising order of length, keep the downloads quick.
 */
const [short, other, third] = longVideos.toSorted((a, b) => a.duration - b.duration) as [
  (typeof longVideos)[0],
  (typeof longVideos)[0],
  (typeof longVideos)[0],
];
/**
 * The `m3u8:` prefix is what makes the host treat the task as a stream; the hash serves as both id
 * and name of the directory.
 */
const wanted = ({ hash, title, duration, image }: typeof short): NewDownload => ({
  id: hash,
  title,
  duration: duration * 1000,
  video_url: `m3u8:${hash}`,
  cover_url: `${client.service}/${image}_1.f1d`,
  islongvideo: true,
});

test('a film arrives whole, is served from the disk without a network, and goes with all its files', async () => {
  expect(await downloads().add(wanted(short))).toBe(true);
  // The same id again is refused, and the queue stays as it was.
  expect(await downloads().add(wanted(short))).toBe(false);
  await reaches(short.hash, DownloadState.done);
  const task = (await taskOf(short.hash))!;
  expect(task).toMatchObject({ process: 1, state: '下载成功', cover_filename: `/external/${short.hash}.png` });
  expect(task.size).toBeGreaterThan(100_000);

  // From here on the service answers nothing, so what is played below can only come from the disk.
  await client.door.rule({ path: '/*', cut: true });
  // Serving takes the directory, so the last part of the path goes: `/external/hls_x/index.m3u8`
  // becomes `/external/hls_x`.
  const address = await downloads().serve(task.video_filename.replace(/\/[^/]*$/, ''));
  const route = client.host.routes.find(({ prefix }) => address!.startsWith(prefix))!;
  const server = await listen((request, reply) => void route.serve(request, reply, decodeURIComponent(request.url!)));
  const ask = (path: string, headers = {}) => fetch(addressOf(server) + path, { headers });
  const playlist = await (await ask(address!)).text();
  expect(playlist.split('\n').slice(0, 3)).toEqual([
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    expect.stringMatching(/^#EXT-X-TARGET/),
  ]);
  expect(playlist).not.toContain('KEY');
  // An MP4 box starts with four bytes of size and four of type. Bytes 4 to 7 therefore spell a
  // readable type only if the segment was stored decrypted, and the 206 shows that ranges are
  // honoured.
  const part = await ask('/_host/offline/segment_0.ts', { range: 'bytes=4-7' });
  expect([part.status, await part.text()]).toEqual([206, expect.stringMatching(/^(styp|ftyp|moof|moov)$/)]);
  expect((await ask('/_host/offline/%2e%2e/%2e%2e/system/secure.json')).status).toBe(404);
  await downloads().stopServing();
  expect((await ask(address!)).status).toBe(404);
  server.close();

  expect(await downloads().remove([short.hash])).toEqual([]);
  expect([await list(), await filesOf(short.hash)]).toEqual([[], []]);
});

test('a pause leaves nothing behind; the film then comes from its first segment', async () => {
  const late = `/video/${other.hash}/2.m4s`;
  await client.door.rule({ path: late, delay: 60_000 });
  await downloads().add(wanted(other));
  // Once this segment is asked for, the earlier ones have been fetched, so the pause surely hits a
  // film that is partly gathered.
  await vi.waitFor(async () => expect(await client.door.requests(late)).toHaveLength(1), 10_000);
  await downloads().pause([other.hash]);
  // The run clears its working directory only after the abort has reached it, hence the waiting.
  // The cover stays, and a later try finds it there.
  await vi.waitFor(async () => expect(await filesOf(other.hash)).toEqual([`${other.hash}.png`]));
  expect(await taskOf(other.hash)).toMatchObject({ state_code: DownloadState.paused, state: '已暂停' });
  // Without this the resumed film would be held up at the same segment again.
  await client.door.clearRules();
  await downloads().resume([other.hash]);
  await reaches(other.hash, DownloadState.done);
  // One request from before the pause and one from after it: nothing gathered earlier was used
  // again.
  expect(await client.door.requests(`/video/${other.hash}/0.m4s`)).toHaveLength(2);
});

test('a film that comes outlives the cache', async () => {
  const late = `/video/${other.hash}/2.m4s`;
  await client.door.rule({ path: late, delay: 1_000 });
  await downloads().add(wanted(other));
  await vi.waitFor(async () => expect(await client.door.requests(late)).toHaveLength(1), 10_000);
  // Empties the cache in the middle of the download. The film is gathered under `external`, so it
  // must not notice.
  for (const { path } of await client.host.modules.files.list('/temporary'))
    await client.host.modules.files.remove(path);
  await reaches(other.hash, DownloadState.done);
});

test('what is removed stops, also when it had not begun, and leaves nothing', async () => {
  const late = `/video/${other.hash}/1.m4s`;
  await client.door.rule({ path: late, delay: 60_000 });
  await downloads().add(wanted(other));
  await downloads().add(wanted(short));
  await vi.waitFor(async () => expect(await client.door.requests(late)).toHaveLength(1), 10_000);
  // One of the two is held up in its second segment and the other waits behind it. An empty answer
  // means that no task was left over because its files could not be removed.
  expect(await downloads().remove([other.hash, short.hash])).toEqual([]);
  // What is wanted next does not wait for anything that is gone.
  await client.door.clearRules();
  await downloads().add(wanted(third));
  await reaches(third.hash, DownloadState.done);
  // No request for its first segment shows that the waiting film was not taken up even in the
  // moment when the running one gave up its place.
  expect(await client.door.requests(`/video/${short.hash}/0.m4s`)).toEqual([]);
  expect([await filesOf(short.hash), await filesOf(other.hash)]).toEqual([[], []]);
});

test('a host that starts again knows its queue and leaves it standing; what cannot be read costs nobody the rest', async () => {
  const late = `/video/${short.hash}/1.m4s`;
  for (const path of [late, `/video/${other.hash}/1.m4s`]) await client.door.rule({ path, delay: 60_000 });
  await downloads().add(wanted(short));
  await downloads().add(wanted(other));
  await vi.waitFor(async () => expect(await client.door.requests(late)).toHaveLength(1), 10_000);
  await client.restartHost();
  const codes = async () => (await list()).map(({ state_code }) => state_code);
  // With `autoDownload` off, whatever was waiting or running when the host ended is loaded as
  // paused.
  expect(await codes()).toEqual([DownloadState.paused, DownloadState.paused]);

  // Who wants it so finds both going on, and at the same time.
  await downloads().change({ autoDownload: true, maxConcurrent: 2 });
  await downloads().resume([short.hash, other.hash]);
  // Both are running streams, which going to the background does not pause, so they are still
  // stored as waiting when the host ends.
  await downloads().pauseForBackground();
  await client.restartHost();
  // They are queued but do not run yet, since a new host has no servers before `configure`.
  expect(await codes()).toEqual([DownloadState.queued, DownloadState.queued]);
  await configure();
  expect(await codes()).toEqual([DownloadState.running, DownloadState.running]);
  // Settings are stored and `beforeEach` does not reset them, so later tests would otherwise
  // inherit two downloads at once.
  await downloads().change(usualDownloadSettings);
  await client.restartHost();

  const preferences = () => client.host.modules.preferences;
  const stored = JSON.parse((await preferences().get('video_download_task')) as string) as object[];
  // Three bad entries surround the good ones: an id that is a path, a title that is a number, and
  // a bare string. Each is dropped alone, and the text as it was is kept under a second key.
  const damaged = JSON.stringify([{ id: '../secret' }, ...stored, { id: 'x', title: 5 }, 'nothing']);
  await preferences().set('video_download_task', damaged);
  await client.restartHost();
  expect((await list()).map(({ id }) => id)).toEqual([short.hash, other.hash]);
  expect(await preferences().get('video_download_task_damaged')).toBe(damaged);
});

test('films that are whole outlive a damaged list, and somebody hears of it once', async () => {
  await downloads().add(wanted(short));
  await reaches(short.hash, DownloadState.done);
  // The record is written after the task is reported as done, so its file has to be waited for.
  await vi.waitFor(() => readFile(join(client.data, `external/hls_${short.hash}/task.json`)));
  // This list cannot be parsed at all, so the task found below can only come from the `task.json`
  // beside the film.
  await client.host.modules.preferences.set('video_download_task', '[{"id":');
  await client.restartHost();
  expect(await list()).toMatchObject([{ id: short.hash, title: short.title, state_code: DownloadState.done }]);
  // The calls run in order: the first takes the message, the second finds it cleared.
  expect([await downloads().notice(), await downloads().notice()]).toEqual([expect.stringContaining('损坏'), '']);
});

test('one segment that fails twice fails the film, and the next one in the queue comes', async () => {
  const faults: string[] = [];
  const began = Date.now();
  const heard = new AbortController();
  // Faults from earlier tests may be told as well; the time keeps them out.
  const onFault = async ({ time, message }: Fault) => void (time >= began && faults.push(message));
  const watching = client.host.modules.faults.watch({ signal: heard.signal, onFault }).catch(() => {});
  // The rule holds for every request, so the second try after half a second fails like the first.
  await client.door.rule({ path: `/video/${other.hash}/1.m4s`, status: 503 });
  await downloads().add(wanted(other));
  await downloads().add(wanted(short));
  await reaches(short.hash, DownloadState.done);
  expect(await taskOf(other.hash)).toMatchObject({ state_code: DownloadState.failed, state: '下载失败', process: 0 });
  // The half gathered directory is gone while the cover stays.
  expect(await filesOf(other.hash)).toEqual([`${other.hash}.png`]);
  // Whoever wanted the film sees it; a fault of the program it is not.
  heard.abort();
  await watching;
  expect(faults).toEqual([]);
});

test.each([
  ['top', 'E', 'ABECD'],
  ['top', 'D', 'ABDCE'],
  ['top', 'B', 'ABCDE'],
  ['up', 'C', 'ACBDE'],
  ['up', 'A', 'ABCDE'],
  ['down', 'A', 'BACDE'],
  ['bottom', 'A', 'BCDEA'],
] as const)('%s moves %s: %s', async (way, id, order) => {
  // Load may turn C and D into paused tasks, so they are resumed below. That leaves C as the first
  // queued one, and moving E to the top puts it right before C, behind A and B: ABECD.
  const codes = { A: DownloadState.done, B: DownloadState.failed, C: 0, D: 0, E: DownloadState.paused };
  const tasks = Object.entries(codes).map(([id, state_code]) => ({ id, state_code, video_url: `m3u8:${id}` }));
  await client.host.modules.preferences.set('video_download_task', JSON.stringify(tasks));
  await client.restartHost();
  // Nothing is fetched before the host knows from whom.
  await downloads().resume(['C', 'D']);
  await downloads().move(id, way);
  expect((await list()).map((task) => task.id).join('')).toBe(order);
});

test('a file comes in ranges, goes on where it broke off or the host ended, and is decrypted under its name', async () => {
  const key = '0123456789abcdef';
  // 12 MiB is a multiple of the 16-byte block, so padding adds one whole block. In chunks of 5 MiB
  // the file makes three: two full ones and a rest of 2 MiB and 16 bytes.
  const film = randomBytes(12 * 2 ** 20);
  const cipher = createCipheriv('aes-128-ecb', key, null);
  const file = Buffer.concat([cipher.update(film), cipher.final()]);
  const asked: string[] = [];
  let rest: 'silent' | 'broken' | 'whole' = 'silent';
  const server = await listen(({ method, headers: { range } }, reply) => {
    // `bytes=5242880-10485759` yields both ends; without a range the whole file is meant.
    const [from = 0, to = file.length - 1] = range?.match(/\d+/g)?.map(Number) ?? [];
    const head = { 'content-length': to - from + 1, 'accept-ranges': 'bytes' };
    if (method === 'HEAD') return void reply.writeHead(200, head).end();
    asked.push(range ?? 'all');
    reply.writeHead(range ? 206 : 200, head);
    // Until `rest` is 'whole', only the range from 0 is answered completely. Others get 1000 bytes
    // and then either silence or, after 100 ms, a closed connection.
    if (rest !== 'whole' && from > 0)
      reply.write(file.subarray(from, from + 1000), () => rest === 'broken' && setTimeout(() => reply.destroy(), 100));
    else reply.end(file.subarray(from, to + 1));
  });
  // Empty server lists are enough for the worker to start, because a plain file is fetched from
  // its own address. No retries means that one broken connection fails the task.
  const configureFile = () =>
    downloads().configure({
      servers: { playlists: [], segments: [] },
      pace: { chunkSize: 5 * 2 ** 20, concurrent: 2, timeout: 5_000, receiveTimeout: 5_000, maxRetries: 0 },
    });
  await configureFile();
  // The name without its ending is the key, so the address has to carry the very 16 characters
  // used for the cipher.
  const task = { ...wanted(short), id: 'file', video_url: `${addressOf(server)}/${key}.dat` };
  await downloads().add(task);
  const place = join(client.data, 'external/file.dat.chunks');
  const arrived = async () => {
    const sizes = (await readdir(place)).map(async (name) => (await stat(join(place, name))).size);
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  };
  // The first chunk is complete and the two others hold 1000 bytes each, which makes 5,242,880 +
  // 2,000.
  await vi.waitFor(async () => expect(await arrived()).toBe(5 * 2 ** 20 + 2000), 10_000);
  await client.restartHost();
  await configureFile();
  rest = 'broken';
  await downloads().resume(['file']);
  await reaches('file', DownloadState.failed);
  rest = 'whole';
  await downloads().resume(['file']);
  await reaches('file', DownloadState.done);
  const first = 5 * 2 ** 20;
  // The second chunk goes on behind its first 1000 bytes, at 5,243,880, and is not begun anew.
  expect(asked).toContain(`bytes=${first + 1000}-${2 * first - 1}`);
  // The complete first chunk is asked for only once, across a restart and a failure.
  expect(asked.filter((range) => range.startsWith('bytes=0-'))).toHaveLength(1);
  expect(film.equals(await readFile(join(client.data, 'external/file.mp4')))).toBe(true);
  // The encrypted source and its chunks are gone; the film and its cover remain.
  expect((await filesOf('file')).sort()).toEqual(['file.mp4', 'file.png']);
  server.close();
});
