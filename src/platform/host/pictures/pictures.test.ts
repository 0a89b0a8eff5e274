/*
 * Runs the picture cache against a real HTTP server on the local machine, with its files and
 * database in a temporary directory. The server notes each requested path in `asked` and leaves
 * the reply to `answer`, which a test may swap at any moment. Picture lifetimes and rests follow
 * `clock`, so a test moves it instead of waiting. Calling `start()` twice in one test gives a
 * second instance on the same directory, which acts as a restart. These variables are shared and
 * set anew before each test, so the tests cannot run side by side.
 */
import { createCipheriv } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { pictureKey } from '@/domain/protected_picture';
import { freshPictureAddress, pictureAddress } from '../../contract/pictures';
import { DecryptionPool } from '../ciphers/decryption_pool';
import { createHttpClient } from '../http/http_client';
import { DataDirectory } from '../storage/data_directory';
import { createDatabase } from '../storage/database';
import { PictureHouse } from './pictures';

/**
 * The signature is what `pictureType` recognises, and latin1 keeps `\x89` a single byte. Its 8
 * bytes come on top of `size`, so the default picture has 40,008.
 */
const picture = (size = 40_000) => Buffer.concat([Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'), Buffer.alloc(size, 7)]);

/**
 * The server knows only the path while the house derives the key from the whole address, so
 * `pictureKey` has to give the same result for both.
 */
function protect(path: string, plain: Buffer): Buffer {
  const { key, iv } = pictureKey(path);
  const cipher = createCipheriv('aes-256-cbc', key, iv);
  return Buffer.concat([cipher.update(plain), cipher.final()]);
}

let root: string;
let server: Server;
let base: string;
let asked: string[];
let answer: RequestListener;
let open: (() => Promise<void>)[];
let clock: number;

const listen = async (listener: RequestListener) => {
  const one = createServer(listener);
  await new Promise<void>((done) => one.listen(0, '127.0.0.1', done));
  return { one, address: `http://127.0.0.1:${(one.address() as AddressInfo).port}` };
};

beforeEach(async () => {
  root = mkdtempSync(join(tmpdir(), 'pictures-'));
  asked = [];
  open = [];
  clock = Date.now();
  answer = (request, response) => response.end(protect(request.url!, picture()));
  // `answer` is looked up at each request, so a replacement takes effect without a new server. The
  // path is noted first, which also counts requests that are answered with an error or never.
  const started = await listen((request, response) => {
    asked.push(request.url!);
    answer(request, response);
  });
  server = started.one;
  base = started.address;
});

afterEach(async () => {
  // Databases and clients close before their directory is deleted. Some tests leave replies
  // unfinished, hence the forced end of the connections.
  for (const close of open) await close();
  server.closeAllConnections();
  server.close();
  rmSync(root, { recursive: true });
});

/** The pictures of a phone that has just been switched on. */
function start(largest?: number) {
  const data = new DataDirectory(root);
  const database = createDatabase(data);
  const http = createHttpClient(data);
  const decryption = new DecryptionPool();
  open.push(async () => {
    database.close();
    decryption.close();
    await http.close();
  });
  const { module, route } = new PictureHouse({ data, database, http, decryption }, { largest, now: () => clock });
  // `get` is replaced by `module.file`, which waits until the picture is saved, so that `read`
  // finds it on the disk. The original `get`, which answers with the bare name and does not wait
  // for that, stays reachable as `name`.
  return {
    ...module,
    get: module.file,
    name: module.get,
    route,
    read: (file: string) => readFileSync(data.resolve(file)),
  };
}

const of = (path: string) => ({ cache: 'image' as const, address: `${base}/${path}` });
const day = 86_400_000;

it('fetches a picture once, also for many at the same time and after a restart', async () => {
  const pictures = start();
  // The three calls start before any reply can come, so the later two join the fetch that the
  // first entered in `running`.
  const files = await Promise.all([1, 2, 3].map(() => pictures.get(of('a/3f2a91bc_1.f1d'))));
  expect(new Set(files).size).toBe(1);
  expect(pictures.read(files[0]!)).toEqual(picture());
  expect(await start().get(of('a/3f2a91bc_1.f1d'))).toBe(files[0]);
  expect(asked).toHaveLength(1);
});

it('shows old pictures at once, and renews them behind: covers after a day, avatars after a week', async () => {
  const pictures = start();
  const avatar = { ...of('data/avatar/abc.f1d'), cache: 'avatar' as const };
  const [cover] = await Promise.all([pictures.get(of('x.f1d')), pictures.get(avatar)]);
  const times = (path: string) => asked.filter((one) => one.includes(path)).length;
  // The clock stood still since the fetch, so the cover is now exactly one day old, which already
  // counts as expired. The avatar has six days left.
  clock += day;
  let release = () => {};
  // Holding the reply back shows that the old cover is given while its renewal is still open.
  answer = (request, response) => {
    release = () => response.end(protect(request.url!, picture(50)));
  };
  expect(await pictures.get(of('x.f1d'))).toBe(cover);
  await pictures.get(avatar);
  await expect.poll(() => times('x.f1d')).toBe(2);
  expect(times('avatar')).toBe(1);
  release();
  await expect.poll(async () => pictures.read(await pictures.get(of('x.f1d')))).toEqual(picture(50));
  expect(times('x.f1d')).toBe(2);

  // The avatar is now eight days old and its renewal fails, which leaves the old file in place.
  // Only after `remove` does the failure reach the caller.
  clock += 7 * day;
  answer = (_, response) => response.destroy();
  expect(pictures.read(await pictures.get(avatar))).toEqual(picture());
  await pictures.remove('avatar', avatar.address);
  await expect(pictures.get(avatar)).rejects.toThrow();
});

it('asks for what is missing once in a while, and at once when there is a new one', async () => {
  answer = (_, response) => response.writeHead(404).end();
  const pictures = start();
  const ask = () => pictures.get(of('x.f1d')).catch(({ kind }) => kind);
  expect([await ask(), await ask()]).toEqual(['not_found', 'not_found']);
  expect(asked).toHaveLength(1);
  answer = (request, response) => response.end(protect(request.url!, picture()));
  // Exactly the rest after a missing picture: the entry blocks only while its time is greater than
  // the clock, so at equality the server is asked again.
  clock += 300_000;
  expect(pictures.read(await ask())).toEqual(picture());
});

it('survives an end at any moment: files without a name are cleared, names without a file are fetched', async () => {
  const file = await start().get(of('x.f1d'));
  const place = join(root, 'temporary/pictures');
  writeFileSync(join(place, 'deadbeef.png'), 'half a pic');
  const later = start();
  expect(await later.get(of('x.f1d'))).toBe(file);
  expect(readdirSync(place)).toHaveLength(1);
  // The index still names the file, but `find` on the shelf checks that it exists and otherwise
  // reports nothing, which leads to the second request.
  rmSync(place, { recursive: true });
  expect(later.read(await later.get(of('x.f1d')))).toEqual(picture());
  expect(asked).toHaveLength(2);
});

describe('an address for the browser', () => {
  const browse = async ({ route }: ReturnType<typeof start>) => {
    const door = await listen((request, response) => {
      route.serve(request, response, decodeURIComponent(request.url!)).catch(() => response.destroy());
    });
    open.push(async () => void door.one.close());
    return (path: string) => fetch(door.address + path);
  };

  it('may be kept when it has a lasting name, and not when its picture may expire or be replaced', async () => {
    const pictures = start();
    const ask = await browse(pictures);
    const fresh = await ask(freshPictureAddress(of('x.f1d'), 1));
    expect(fresh.headers.get('cache-control')).toBe('no-store');
    expect(Buffer.from(await fresh.arrayBuffer())).toEqual(picture());
    const named = await ask(pictureAddress(await pictures.name(of('x.f1d'))));
    expect(named.headers.get('cache-control')).toContain('immutable');
    expect(asked).toHaveLength(1);
  });

  it('gives what only the disk still holds, and breaks off for a picture that does not come', async () => {
    const pictures = start();
    const ask = await browse(pictures);
    await pictures.get(of('x.f1d'));
    await pictures.forget('');
    const kept = await ask(freshPictureAddress(of('x.f1d'), 1));
    expect(Buffer.from(await kept.arrayBuffer())).toEqual(picture());
    answer = (_, response) => response.writeHead(404).end();
    // The head with status 200 leaves before the 404 is known, so the failure can only show as a
    // broken body. That is why the body is read as part of the expectation.
    const missing = ask(freshPictureAddress(of('y.f1d'), 2)).then((reply) => reply.arrayBuffer());
    await expect(missing).rejects.toThrow();
  });
});

// The last case has a picture's ending in its address, yet only the bytes decide. The third
// announces 1 GiB, above the limit of 32 MiB for a download.
it.each<[string, string, RequestListener]>([
  ['a missing one', 'x.f1d', (_, response) => response.writeHead(404).end()],
  ['a damaged one', 'x.f1d', (_, response) => response.end(Buffer.alloc(4096, 1))],
  [
    'one that would fill the memory',
    'x.f1d',
    (_, response) => response.writeHead(200, { 'content-length': 2 ** 30 }).write('x'),
  ],
  ['a page in its place', 'x.png', (_, response) => response.end('<html><script>alert(1)</script></html>')],
])('refuses %s', async (_, path, listener) => {
  answer = listener;
  await expect(start().get(of(path))).rejects.toThrow();
});

it.each(['file:///etc/passwd', 'javascript:alert(1)', '', '//x'])('asks nobody for %j', async (address) => {
  await expect(start().get({ cache: 'image', address })).rejects.toMatchObject({ kind: 'refused' });
});

it('lets nothing pile up while there is no database', async () => {
  const data = new DataDirectory(root);
  const fails = async () => Promise.reject(new Error('compiled against a different Node.js version'));
  const files = () => readdirSync(join(root, 'temporary/pictures')).length;
  // The second start can read no index, so it clears the two files of the first before saving its
  // own two. Without that there would be four.
  for (let starts = 0; starts < 2; starts++) {
    const tools = { data, database: { all: fails, run: fails }, http: createHttpClient(data) };
    const decryption = new DecryptionPool();
    // File names are hashed from the address and the time. A clock that moves at each reading
    // gives the second start other names, so leftovers could not hide by being overwritten.
    const { module } = new PictureHouse({ ...tools, decryption }, { now: () => (clock += 1) });
    for (const path of ['a.f1d', 'b.f1d']) await module.file(of(path));
    expect(files()).toBe(2);
    open.push(async () => {
      decryption.close();
      await tools.http.close();
    });
  }
});

it('takes pictures that are not encrypted as they are', async () => {
  answer = (_, response) => response.end(picture(10));
  const pictures = start();
  expect(pictures.read(await pictures.get(of('plain.f1d')))).toEqual(picture(10));
});

it('goes to the backup while the server is down, and does not wait for the server again', async () => {
  answer = (_, response) => response.writeHead(503).end();
  const backup = await listen((request, response) => response.end(protect(request.url!, picture())));
  open.push(async () => void backup.one.close());
  const pictures = start();
  // The 503 for the first picture puts the server to rest for a minute of `clock`, which does not
  // move here. For the second picture the backup is therefore sorted first and the server is not
  // asked.
  for (const path of ['a.f1d', 'b.f1d']) await pictures.get({ ...of(path), backup: `${backup.address}/${path}` });
  expect(asked).toEqual(['/a.f1d']);
});

it('fetches ten at a time and passes over those nobody waits for', async () => {
  const held: (() => void)[] = [];
  answer = (request, response) => held.push(() => response.end(protect(request.url!, picture(10))));
  const pictures = start();
  const away = new AbortController();
  const first = Array.from({ length: 10 }, (_, at) => pictures.get(of(`${at}.f1d`)));
  // The error is caught right away because the rejection comes long before `left` is awaited. It
  // comes when the turnstile reaches this call, not at the abort itself.
  const left = pictures.get(of('left.f1d'), { signal: away.signal }).catch((error: Error) => error);
  const last = pictures.get(of('last.f1d'));
  await expect.poll(() => held.length).toBe(10);
  away.abort();
  // `splice` empties `held`, so the later count of one can only be the request for the last
  // picture.
  for (const release of held.splice(0)) release();
  await Promise.all(first);
  expect(await left).toBeInstanceOf(Error);
  await expect.poll(() => held.length).toBe(1);
  held[0]!();
  await last;
  expect(asked).toHaveLength(11);
  expect(asked).not.toContain('/left.f1d');
});

it('gives up the pictures that were not looked at for the longest time', async () => {
  // Three pictures take 120,024 bytes and fit; the fourth makes 160,032. Room is then made down to
  // 90 percent, 135,000, for which one picture has to leave.
  const pictures = start(150_000);
  for (const path of ['a.f1d', 'b.f1d', 'c.f1d']) {
    clock += 3_600_000;
    await pictures.get(of(path));
  }
  clock += 3_600_000;
  // An hour has passed, more than the ten minutes below which a use is not noted, so this makes
  // `b` the one unused for longest. Fetching `d` then drops `b`, and `a` needs no new request.
  await pictures.get(of('a.f1d'));
  await pictures.get(of('d.f1d'));
  await pictures.get(of('a.f1d'));
  expect(asked).toHaveLength(4);
  await pictures.get(of('b.f1d'));
  expect(asked).toHaveLength(5);
});
