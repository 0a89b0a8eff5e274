import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { fileAddress } from '../../contract/files';
import { createHost, type RunningHost } from '../create_host';
import { type Door, openDoor } from './door';
import { builtPage } from './page_source';

let root: string;
let host: RunningHost;
let door: Door;
let authority: string;
let cookie: string;

interface Reply {
  status: number;
  headers: Record<string, unknown>;
  body: string;
}

/** Asks as any program could, with any path and header; a browser would mend some of them. */
const ask = (path: string, headers: Record<string, string> = {}, method = 'GET', content?: string) =>
  new Promise<Reply>((resolve, reject) => {
    const asked = request({ host: '127.0.0.1', port: door.port, path, method, headers }, async (reply) => {
      let body = '';
      for await (const chunk of reply) body += chunk;
      resolve({ status: reply.statusCode!, headers: reply.headers, body });
    });
    asked.on('error', reject);
    asked.on('upgrade', (reply, socket) => {
      socket.destroy();
      resolve({ status: reply.statusCode!, headers: reply.headers, body: '' });
    });
    asked.end(content);
  });

beforeAll(async () => {
  root = await mkdtemp(join(tmpdir(), 'lumacast-door-'));
  await mkdir(join(root, 'page/_code'), { recursive: true });
  await writeFile(join(root, 'page/index.html'), '<html><div id="root"></div>');
  await writeFile(join(root, 'page/_code/main.js'), 'code');
  await writeFile(join(root, 'secret'), 'nobody may read this');
  host = createHost({ data: join(root, 'data') });
  await host.modules.files.write('/documents/a b.txt', '0123456789');
  door = await openDoor(host, {
    port: 0,
    tokens: ['new', 'old'],
    page: builtPage(join(root, 'page')),
    pageOptions: { text: '</script><script>' },
  });
  authority = `127.0.0.1:${door.port}`;
  cookie = String((await ask('/open/new')).headers['set-cookie']).split(';')[0]!;
});

afterAll(async () => {
  await door.close();
  await host.close();
  await rm(root, { recursive: true });
});

describe('the door', () => {
  it('lets in the browser that has the token, also that of the start before', async () => {
    expect((await ask('/open/new')).headers['set-cookie']).toEqual([
      `lumacast_${door.port}=new; Path=/; HttpOnly; SameSite=Strict`,
    ]);
    for (const carried of [cookie, `lumacast_${door.port}=foreign; ${cookie}`, `lumacast_${door.port}=old`])
      expect(await ask('/', { cookie: carried })).toMatchObject({ status: 200 });
    const { body } = await ask('/', { cookie });
    expect(body).toContain('{"text":"\\u003c/script>\\u003cscript>"}</script><div id="root">');
  });

  it('hands the page out in the colours that were chosen', async () => {
    const begins = async () => (await ask('/', { cookie })).body.split('>')[0];
    expect(await begins()).toBe('<html');
    await host.modules.preferences.set('local_data', JSON.stringify({ user_guid: 'a', theme: 'Dark' }));
    expect(await begins()).toBe('<html data-theme="dark" data-colours="dark"');
  });

  const upgrade = { connection: 'Upgrade', upgrade: 'websocket', 'sec-websocket-version': '13' };
  const key = { 'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==' };
  const own = () => ({ cookie, host: authority, origin: `http://${authority}` });

  it.each<[who: string, headers: () => Record<string, string>]>([
    ['without a token', () => ({})],
    ['with a wrong token', () => ({ cookie: `lumacast_${door.port}=guess` })],
    ['by another name for this computer', () => ({ cookie, host: `localhost:${door.port}` })],
    ['by a name made to lead here', () => ({ cookie, host: `evil.example:${door.port}` })],
    ['from a page of another site', () => ({ cookie, origin: 'https://evil.example' })],
    ['from a page without an origin', () => ({ cookie, origin: 'null' })],
    ['from a page of another port', () => ({ cookie, origin: 'http://127.0.0.1:1' })],
    ['as a picture in a page of another port', () => ({ cookie, 'sec-fetch-site': 'same-site' })],
    ['as a picture in a page of another site', () => ({ cookie, 'sec-fetch-site': 'cross-site' })],
  ])('refuses whoever comes %s', async (_, headers) => {
    for (const path of ['/', '/_code/main.js', fileAddress('/documents/a b.txt')])
      expect(await ask(path, headers())).toMatchObject({ status: 403 });
    expect(await ask(fileAddress('/documents/new'), headers(), 'PUT', 'x')).toMatchObject({ status: 403 });
    const socket = { ...upgrade, ...key, origin: own().origin, ...headers() };
    expect(await ask('/_host/link', socket)).toMatchObject({ status: 403 });
  });

  it('asks a tab once more that something else has led here, and only once', async () => {
    const led = { 'sec-fetch-site': 'cross-site', 'sec-fetch-dest': 'document' };
    const { status, body } = await ask('/', led);
    expect([status, body]).toEqual([403, expect.stringContaining('location.replace("/")')]);
    expect(await ask('/', { ...led, cookie, 'sec-fetch-site': 'same-origin' })).toMatchObject({ status: 200 });
    const again = await ask('/', { ...led, 'sec-fetch-site': 'same-origin' });
    expect([again.status, again.body]).toEqual([403, '请从启动命令显示的地址打开云帆']);
  });

  it('opens the link to the page alone', async () => {
    expect(await ask('/_host/link', { ...upgrade, ...key, ...own() })).toMatchObject({ status: 101 });
    expect(await ask('/_host/link', { ...upgrade, ...key, cookie })).toMatchObject({ status: 403 });
    expect(await ask('/other', { ...upgrade, ...key, ...own() })).toMatchObject({ status: 404 });
  });

  it.each([
    '/../secret',
    '/_code/../../secret',
    '/%2e%2e/secret',
    '/_host/file/documents/../../../secret',
    '/_host/file/documents/%2e%2e/%2e%2e/%2e%2e/secret',
    '/_host/file/documents/..%2f..%2f..%2fsecret',
    '/_host/file/system/tokens',
    '/_host/file/documents/a%00',
    '/_host/file/documents\\..\\..\\..\\secret',
    '/%',
  ])('keeps %s to itself', async (path) => {
    const { status, body } = await ask(path, { cookie });
    expect([403, 404]).toContain(status);
    expect(body).not.toContain('nobody may read this');
  });
});

describe('a file of the phone', () => {
  const address = fileAddress('/documents/a b.txt');

  it.each([
    [undefined, 200, '0123456789', undefined],
    ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
    ['bytes=7-', 206, '789', 'bytes 7-9/10'],
    ['bytes=7-99', 206, '789', 'bytes 7-9/10'],
    ['bytes=-3', 206, '789', 'bytes 7-9/10'],
    ['bytes=-99', 206, '0123456789', 'bytes 0-9/10'],
    ['bytes=10-', 416, '', 'bytes */10'],
    ['bytes=-0', 416, '', 'bytes */10'],
    ['bytes=4-2', 200, '0123456789', undefined],
    ['bytes=0-1,4-5', 200, '0123456789', undefined],
    ['pages=1-2', 200, '0123456789', undefined],
  ])('answers the range %s with %i', async (range, status, body, contentRange) => {
    const reply = await ask(address, { cookie, ...(range && { range }) });
    expect(reply).toMatchObject({ status, body });
    expect(reply.headers['content-range']).toBe(contentRange);
    expect(reply.headers['content-length']).toBe(status === 416 ? undefined : String(body.length));
  });

  it('never runs as a page, and is not sent again while it is the same', async () => {
    const { headers } = await ask(address, { cookie });
    expect(headers['content-security-policy']).toContain('sandbox');
    expect(await ask(address, { cookie, 'if-none-match': String(headers.etag) })).toMatchObject({ status: 304 });
    const changed = { cookie, range: 'bytes=2-4', 'if-range': '"another"' };
    expect(await ask(address, changed)).toMatchObject({ status: 200 });
  });

  it('can be put there by the page, whole or not at all', async () => {
    expect(await ask(fileAddress('/temporary/picked/p.txt'), { cookie }, 'PUT', 'picked')).toMatchObject({
      status: 204,
    });
    expect(await readFile(host.data.resolve('/temporary/picked/p.txt'), 'utf8')).toBe('picked');
    const cut = request({
      ...{ host: '127.0.0.1', port: door.port, method: 'PUT', path: fileAddress('/temporary/picked/q.txt') },
      headers: { cookie, 'content-length': '100' },
    }).on('error', () => {});
    cut.write('begun', () => setTimeout(() => cut.destroy(), 20));
    await new Promise((resolve) => cut.on('close', resolve));
    await expect.poll(() => host.modules.files.list('/temporary/picked')).toHaveLength(1);
  });
});
