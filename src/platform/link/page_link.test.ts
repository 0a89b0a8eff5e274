/*
 * Runs the page's link against a real host and door over local sockets; what stands in is the
 * network behind `http` and the browser's socket. Every test gets a fresh host, door and data
 * directory, and takes its links from `connect`, which records them for closing. A test steers an
 * HTTP call by assigning `request`, and breaks a link by closing the door and opening another at
 * the same port.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { WebSocket as Socket, WebSocketServer } from 'ws';
import { PlatformFailure } from '../contract/failure';
import type { Host } from '../contract/host';
import type { HttpClient } from '../contract/http';
import { createHost, type RunningHost } from '../host/create_host';
import { type Door, openDoor } from '../host/door/door';
import { builtPage } from '../host/door/page_source';
import { PageLink } from './page_link';

let data: string;
let host: RunningHost;
let door: Door;
let links: PageLink[];

/**
 * Port 0 takes any free port; a restart passes the old one, because a link keeps the address it
 * was made with. `request` is looked up at each call, so a test may replace it after the door is
 * open.
 */
const open = (port = 0) => {
  // Stands in for the network, so that the test decides when and how a request ends.
  const http: HttpClient = { request: (...args) => request(...args) };
  const modules = { ...host.modules, http };
  return openDoor({ ...host, modules }, { port, tokens: ['token'], page: builtPage(data), pageOptions: {} });
};
let request: HttpClient['request'];

/** What a browser adds by itself. */
class BrowserSocket extends Socket {
  constructor(address: string) {
    const { host, port } = new URL(address);
    super(address, { origin: `http://${host}`, headers: { cookie: `lumacast_${port}=token` } });
    // A refused connection emits an error, which would be thrown without a listener; the link
    // itself acts on the close that follows.
    this.on('error', () => {});
  }
}

function connect(port = door.port): Host {
  const link = new PageLink(`ws://127.0.0.1:${port}/_host/link`);
  links.push(link);
  return link.host;
}

beforeEach(async () => {
  vi.stubGlobal('WebSocket', BrowserSocket);
  data = await mkdtemp(join(tmpdir(), 'lumacast-link-'));
  host = createHost({ data });
  door = await open();
  links = [];
});

afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // Links go before the door: one that is still open would take the closing door for a lost host
  // and schedule a new attempt.
  for (const link of links) link.close();
  await door.close();
  await host.close();
  await rm(data, { recursive: true });
});

describe('a call', () => {
  it('carries bytes, texts, numbers, lists and what was left out', async () => {
    const { files, preferences } = connect();
    await files.write('/documents/a', new Uint8Array([1, 2, 3, 4]));
    expect([...(await files.read('/documents/a', { offset: 1, length: 2 }))]).toEqual([2, 3]);
    // The explicit `undefined` crosses the link as null and must still count as left out.
    expect(await files.md5('/documents/a', undefined)).toBe('08d6c05a21512a79a1dfeb9d2a8f262f');
    expect(await files.stat('/documents/b')).toBeNull();
    await preferences.set('list', ['一', '二']);
    expect(await preferences.get('list')).toEqual(['一', '二']);
  });

  it('fails with the kind that the host names', async () => {
    const { files } = connect();
    await expect(files.readText('/documents/none')).rejects.toMatchObject({ kind: 'not_found' });
    await expect(files.readText('/documents/../x')).rejects.toBeInstanceOf(PlatformFailure);
    request = () => Promise.reject(new PlatformFailure('bad_response', 'odd', 502));
    await expect(connect().http.request({ url: '' })).rejects.toMatchObject({ kind: 'bad_response', status: 502 });
  });

  it('reaches the host modules and nothing else', async () => {
    // The page's proxy makes a function for each of these names, so the refusal has to come from
    // the host.
    const any = connect() as unknown as Record<string, Record<string, () => Promise<unknown>>>;
    for (const [module, method] of [
      ['files', 'constructor'],
      ['files', 'toString'],
      ['files', '__proto__'],
      ['constructor', 'keys'],
      ['nothing', 'at all'],
    ] as const)
      await expect(any[module]![method]!()).rejects.toMatchObject({ kind: 'not_found' });
  });

  it('has its callbacks called in order before it ends, at the pace of the page', async () => {
    let ahead = 0;
    request = async (_, options) => {
      for (let number = 0; number < 20; number += 1) {
        await options?.onChunk?.(new Uint8Array([number]));
        ahead = number + 1;
      }
      return { status: 200, headers: {}, length: 20 };
    };
    const seen: number[] = [];
    const onChunk = async (chunk: Uint8Array) => {
      seen.push(chunk[0]!);
      await wait(1);
      // At the third chunk `seen` holds 3 and `ahead` is still 2. A host that did not wait for the
      // page would have counted further during the pause.
      expect(ahead).toBeLessThanOrEqual(seen.length);
    };
    await connect().http.request({ url: '', answer: 'stream' }, { onChunk });
    expect(seen).toEqual([...Array(20).keys()]);
  });

  it('that is cancelled ends at once, on both sides', async () => {
    const reason = new Promise((resolve) => {
      request = (_, options) =>
        new Promise(() => options?.signal?.addEventListener('abort', () => resolve(options.signal?.reason)));
    });
    const stop = new AbortController();
    const running = connect().http.request({ url: '' }, { signal: stop.signal });
    // The delay lets the call reach the host first; a signal aborted before that would end the
    // call on the page, and `reason` would never resolve.
    setTimeout(() => stop.abort('用户取消'), 50);
    await expect(running).rejects.toMatchObject({ kind: 'cancelled', message: '用户取消' });
    expect(await reason).toBe('用户取消');
  });

  it('with more than the link carries is refused, and the link stays', async () => {
    const { files } = connect();
    // One mebibyte more than a message may hold. The write is too large as a question and the
    // later read as an answer, so both directions are tried; the final `size` shows that the link
    // survived.
    const large = new Uint8Array(65 * 1024 * 1024);
    await expect(files.write('/temporary/large', large)).rejects.toMatchObject({ kind: 'refused' });
    await host.modules.files.write('/temporary/large', large);
    await expect(files.read('/temporary/large')).rejects.toMatchObject({ kind: 'refused' });
    expect(await files.size('/temporary/large')).toBe(large.length);
  });
});

describe('a link that breaks', () => {
  it('fails what runs and finds the host again at its old address', async () => {
    const started = new Promise<void>((resolve) => {
      request = () => new Promise(() => resolve());
    });
    const { http, files } = connect();
    const running = http.request({ url: '' }).catch((error: unknown) => error);
    // The door may close only once the host has the request, or the call would still be waiting
    // for a link instead of running.
    await started;
    await door.close();
    expect(await running).toMatchObject({ kind: 'link' });
    // Asked while there is no door, this call has not been sent yet, so it waits for the next
    // connection although a running `list` would fail.
    const waiting = files.list('/gallery');
    door = await open(door.port);
    expect(await waiting).toEqual([]);
  });

  it('asks the new host for what the phone remembers, once', async () => {
    const lost = () => new Promise<never>(() => {});
    // The first `get` hangs and later ones reach the real store, so an answer proves that the
    // question was asked again.
    const get = vi.spyOn(host.modules.preferences, 'get').mockImplementationOnce(lost);
    const { preferences } = connect();
    await preferences.set('theme', 'Dark');
    const restart = async () => {
      await door.close();
      door = await open(door.port);
    };
    const waiting = preferences.get('theme');
    await expect.poll(() => get.mock.calls).toHaveLength(1);
    await restart();
    expect(await waiting).toBe('Dark');

    get.mockImplementation(lost);
    const failing = preferences.get('theme').catch((error: unknown) => error);
    // The calls so far are the lost one, its repetition and this new one; the restart adds a
    // fourth. A repeated call is not repeated again, so closing the door then fails it.
    await expect.poll(() => get.mock.calls).toHaveLength(3);
    await restart();
    await expect.poll(() => get.mock.calls).toHaveLength(4);
    await door.close();
    expect(await failing).toMatchObject({ kind: 'link', message: 'preferences.get: The host went away' });
  });

  it('gives up on a host that never comes', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // The expectation is attached before the clock moves, so the rejection finds a handler when
    // the 15 seconds run out.
    const waiting = expect(connect(1).files.list('/documents')).rejects.toMatchObject({ kind: 'link' });
    await vi.advanceTimersByTimeAsync(15_000);
    await waiting;
  });

  it('notices a host that stands still', async () => {
    const still = new WebSocketServer({ port: 0, host: '127.0.0.1' });
    const asked = new Promise((resolve) => still.on('connection', (socket) => socket.once('message', resolve)));
    await new Promise((resolve) => still.once('listening', resolve));
    // The clock is replaced before `connect`, since the link starts its interval when it is made.
    // Timeouts stay real.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    const waiting = connect((still.address() as { port: number }).port).files.list('/documents');
    const failed = expect(waiting).rejects.toMatchObject({ kind: 'link' });
    // Beats count while a call is running, so the call has to be on its way before time advances.
    await asked;
    // Beats at 5, 10 and 15 seconds raise the count to 3 without an answer; the one at 20 finds it
    // there and drops the link.
    await vi.advanceTimersByTimeAsync(20_000);
    await failed;
    // Closing the server does not end the sockets it has accepted, so they are cut first.
    for (const socket of still.clients) socket.terminate();
    still.close();
  });
});

/** Never runs: each line is an error that the compiler has to find. */
void ((host: Host) => [
  // @ts-expect-error There is no such module.
  host.file.readText('/documents/a'),
  // @ts-expect-error There is no such method.
  host.files.readTexts('/documents/a'),
  // @ts-expect-error An argument of the wrong kind.
  host.files.readText(1),
  // @ts-expect-error An argument is missing.
  host.files.write('/documents/a'),
  // @ts-expect-error An option that nobody knows.
  host.http.request({ url: '', timeout: 5 }),
  // @ts-expect-error The result is text, not bytes.
  host.files.readText('/documents/a').then((text) => text.byteLength),
]);
