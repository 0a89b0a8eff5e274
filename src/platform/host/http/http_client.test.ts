import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer as createHttpServer, type IncomingMessage, type RequestListener } from 'node:http';
import { createServer as createTlsServer } from 'node:https';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { HttpOptions, HttpRequest } from '../../contract/http';
import { DataDirectory } from '../storage/data_directory';
import { type ClosableHttpClient, createHttpClient } from './http_client';

/** Nobody vouches for this certificate. */
const selfSigned = {
  key: `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQgwzOwpx9xrM1DcHra
Jr8GBNqRw7k+6tVNh1bR7tPDBmKhRANCAAQsRNcOHL5LRVMpQpOy/BvQ+xcqFdjh
rgRLj29pMekswuOFBKOHdaDVv8Ot+I7DhBBMujky76+7l3nvlM2D2E+X
-----END PRIVATE KEY-----`,
  cert: `-----BEGIN CERTIFICATE-----
MIIBljCCATugAwIBAgIUdwB+brMX2FssWBYvtkZbq5MWLCUwCgYIKoZIzj0EAwIw
FDESMBAGA1UEAwwJbG9jYWxob3N0MCAXDTI3MDEwMTA0NDAxMFoYDzIxMjYxMjA4
MDQ0MDEwWjAUMRIwEAYDVQQDDAlsb2NhbGhvc3QwWTATBgcqhkjOPQIBBggqhkjO
PQMBBwNCAAQsRNcOHL5LRVMpQpOy/BvQ+xcqFdjhrgRLj29pMekswuOFBKOHdaDV
v8Ot+I7DhBBMujky76+7l3nvlM2D2E+Xo2kwZzAdBgNVHQ4EFgQUJwDeYPv1wwiv
uxzV8fAr3htd86cwHwYDVR0jBBgwFoAUJwDeYPv1wwivuxzV8fAr3htd86cwDwYD
VR0TAQH/BAUwAwEB/zAUBgNVHREEDTALgglsb2NhbGhvc3QwCgYIKoZIzj0EAwID
SQAwRgIhAIm+2JKohqGa0pR0HPD7AD9tbEEtibk+OZ56D39SkgBqAiEAt8VmYqc3
3msMey2Pn4Hpb1pbUYKd2N/E/L9aSobtFhs=
-----END CERTIFICATE-----`,
};

let data: DataDirectory;
let http: ClosableHttpClient;
let closing: (() => unknown)[];

beforeEach(async () => {
  data = new DataDirectory(await mkdtemp(join(tmpdir(), 'lumacast-http-')));
  http = createHttpClient(data);
  closing = [];
});

afterEach(async () => {
  await http.close();
  for (const close of closing) await close();
  await rm(data.root, { recursive: true });
});

async function listen(server: Server, scheme = 'http'): Promise<string> {
  const sockets = new Set<Socket>();
  server.on('connection', (socket) => sockets.add(socket.on('error', () => {})));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  closing.push(() => {
    for (const socket of sockets) socket.destroy();
    server.close();
  });
  return `${scheme}://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

const serve = (answer: RequestListener) => listen(createHttpServer(answer));
/** A server that says exactly this and nothing of HTTP. */
const speak = (talk: (socket: Socket) => void) => listen(createServer(talk));

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

describe('a failure names its kind', () => {
  const head = 'HTTP/1.1 200 OK\r\ncontent-length: 100\r\n\r\nbegun';
  const cases: [
    name: string,
    kind: string,
    address: () => Promise<string>,
    request?: Partial<HttpRequest>,
    options?: () => HttpOptions,
  ][] = [
    ['nobody listens', 'connection', async () => 'http://127.0.0.1:1'],
    ['no such name', 'connection', async () => 'http://no-such-host.invalid'],
    ['hung up on', 'connection', () => speak((socket) => socket.destroy())],
    ['cut off in the reply', 'connection', () => speak((socket) => socket.end(head))],
    [
      'a connection that never stands',
      'connect_timeout',
      async () => (await speak(() => {})).replace('http:', 'https:'),
      { timeouts: { connect: 100 } },
    ],
    [
      'a body that nobody reads',
      'send_timeout',
      () => speak((socket) => socket.pause()),
      { body: new Uint8Array(30_000_000), timeouts: { send: 200 } },
    ],
    ['no reply', 'receive_timeout', () => speak(() => {}), { timeouts: { receive: 100 } }],
    ['no head in time', 'receive_timeout', () => speak(() => {}), { timeouts: { head: 100, receive: 60_000 } }],
    [
      'a reply that stops',
      'receive_timeout',
      () => speak((socket) => socket.write(head)),
      { timeouts: { receive: 100 } },
    ],
    [
      'a reply that drips',
      'receive_timeout',
      () =>
        speak((socket) => {
          socket.write(head);
          const drip = setInterval(() => socket.write('.'), 20);
          socket.on('close', () => clearInterval(drip));
        }),
      { timeouts: { receive: 100, total: 300 } },
    ],
    [
      'a reply without an end',
      'bad_response',
      () =>
        serve((_, reply) => {
          const piece = Buffer.alloc(2 ** 20);
          const go = () => {
            while (reply.write(piece));
          };
          reply.on('drain', go);
          go();
        }),
    ],
    ...(['stream', { file: '/documents/a' }, { file: '/documents/b', append: true }] as const).map(
      (answer): (typeof cases)[number] => [
        `cut off while somebody hears of its head, wanted as ${JSON.stringify(answer)}`,
        'connection',
        () => speak((socket) => socket.write(head, () => setTimeout(() => socket.destroy(), 20))),
        { answer },
        () => ({ onHead: () => wait(100) }),
      ],
    ),
    ['nobody vouches', 'bad_certificate', () => listen(createTlsServer(selfSigned), 'https')],
    ['not HTTP', 'bad_response', () => speak((socket) => socket.end('220 mail.example.com ready\r\n'))],
    [
      'not TLS',
      'bad_response',
      async () => (await speak((socket) => socket.end('220 ready\r\n'))).replace('http:', 'https:'),
    ],
    ['no such file', 'not_found', () => serve(() => {}), { body: { file: '/documents/none' } }],
    ['outside of the phone', 'refused', () => serve(() => {}), { body: { file: '/documents/../../etc/passwd' } }],
    ['cancelled before', 'cancelled', () => serve(() => {}), {}, () => ({ signal: AbortSignal.abort('用户取消') })],
    ['cancelled meanwhile', 'cancelled', () => serve(() => {}), {}, () => ({ signal: AbortSignal.timeout(50) })],
  ];
  it.each(cases)('%s: %s', async (_, kind, address, request, options) => {
    const began = Date.now();
    await expect(http.request({ url: await address(), ...request }, options?.())).rejects.toMatchObject({ kind });
    expect(Date.now() - began).toBeLessThan(15_000);
  });

  it('a cancelled request tells why and lets go of the connection', async () => {
    let gone: Promise<unknown> | undefined;
    const address = await serve((request) => {
      gone = new Promise((resolve) => request.socket.on('close', resolve));
    });
    const stop = new AbortController();
    const running = http.request({ url: address }, { signal: stop.signal });
    while (!gone) await wait(5);
    stop.abort('用户取消上传');
    await expect(running).rejects.toMatchObject({ kind: 'cancelled', message: '用户取消上传' });
    await gone;
  });
});

describe('a body', () => {
  const echo = () =>
    serve(async (request, response) => {
      const body = await bodyOf(request);
      response.end(JSON.stringify({ headers: request.headers, length: body.length, body: body.toString('latin1') }));
    });
  const ask = async (request: Partial<HttpRequest>, options?: HttpOptions) =>
    JSON.parse((await http.request({ url: await echo(), ...request }, options)).text!);

  it('of text or bytes arrives whole, with the headers as given', async () => {
    const seen = await ask({ body: '{"s":1}', headers: { Host: 'api.example.com', 'Request-Id': 'abc' } });
    expect(seen).toMatchObject({ body: '{"s":1}', headers: { host: 'api.example.com', 'request-id': 'abc' } });
    expect(await ask({ body: new Uint8Array(200_000) })).toMatchObject({ length: 200_000 });
  });

  it('of a file leaves in pieces, each with its progress', async () => {
    await writeFile(data.resolve('/temporary/film'), Buffer.alloc(2500, 'ab'));
    const sent: unknown[] = [];
    const body = { file: '/temporary/film', offset: 100, length: 2200, pieceSize: 1000 };
    const seen = await ask({ body }, { onSent: (...figures) => sent.push(figures) });
    expect(seen).toMatchObject({ length: 2200, headers: { 'content-length': '2200' } });
    expect(sent).toEqual([
      [1000, 2200],
      [2000, 2200],
      [2200, 2200],
    ]);
  });

  it('of a form has its parts, and no name breaks out of its quotes', async () => {
    await writeFile(data.resolve('/temporary/p.png'), 'PNG');
    const { body, headers } = await ask({
      body: {
        parts: [
          { name: 'title', value: 'hello' },
          { name: 'image', filename: 'a"\r\nx: 1.png', type: 'image/png', file: '/temporary/p.png' },
          { name: 'raw', filename: 'b', bytes: new Uint8Array([65, 66]) },
        ],
      },
    });
    const parts = body.split(`--${headers['content-type'].split('boundary=')[1]}`);
    expect(parts).toEqual([
      '',
      '\r\ncontent-disposition: form-data; name="title"\r\n\r\nhello\r\n',
      '\r\ncontent-disposition: form-data; name="image"; filename="a%22%0D%0Ax: 1.png"\r\ncontent-type: image/png\r\n\r\nPNG\r\n',
      '\r\ncontent-disposition: form-data; name="raw"; filename="b"\r\ncontent-type: application/octet-stream\r\n\r\nAB\r\n',
      '--\r\n',
    ]);
  });
});

describe('a reply', () => {
  it('keeps its body and headers whatever its status is', async () => {
    const url = await serve((_, response) => response.writeHead(402, { 'Response-Id': 'r1' }).end('{"code":-1}'));
    expect(await http.request({ url })).toMatchObject({
      status: 402,
      text: '{"code":-1}',
      length: 11,
      headers: { 'response-id': 'r1' },
    });
    const saved = await http.request({ url, answer: { file: '/documents/a' } });
    expect(saved.text).toBe('{"code":-1}');
    await expect(readFile(data.resolve('/documents/a'))).rejects.toThrow();
  });

  it('comes as a stream of chunks after its head, no faster than they are taken', async () => {
    let written = 0;
    const url = await serve(async (_, response) => {
      for (; written < 400; written += 1)
        if (!response.write(Buffer.alloc(65_536))) await new Promise((resolve) => response.once('drain', resolve));
      response.end();
    });
    const seen: string[] = [];
    let ahead = 0;
    const { length } = await http.request(
      { url, answer: 'stream' },
      {
        onHead: (status) => seen.push(`head ${status}`),
        onChunk: async () => {
          if (seen.push('chunk') !== 2) return;
          await wait(200);
          ahead = written;
        },
      },
    );
    expect(seen.slice(0, 2)).toEqual(['head 200', 'chunk']);
    expect(length).toBe(400 * 65_536);
    expect(ahead).toBeLessThan(300);
  });

  it('lands in a file once it is whole; one that broke off goes on from where it was', async () => {
    const film = Buffer.from('0123456789');
    const ranges: unknown[] = [];
    let breakOff = () => {};
    const url = await serve((request, response) => {
      ranges.push(request.headers.range);
      const from = Number(request.headers.range?.match(/\d+/)?.[0] ?? 0);
      response.writeHead(from ? 206 : 200, { 'content-length': film.length - from });
      if (from) return response.end(film.subarray(from));
      breakOff = () => response.destroy();
      response.write(film.subarray(0, 4));
    });
    const file = '/external/films/a.mp4';
    const half = { onReceived: () => breakOff() };
    await expect(http.request({ url, answer: { file } }, half)).rejects.toMatchObject({ kind: 'connection' });
    await expect(readFile(data.resolve(file))).rejects.toThrow();

    const written = () => vi.waitFor(async () => expect(await readFile(data.resolve(file), 'utf8')).toBe('0123'));
    const onReceived = () => void written().finally(breakOff);
    await expect(http.request({ url, answer: { file, append: true } }, { onReceived })).rejects.toMatchObject({
      kind: 'connection',
    });
    await written();
    const received: unknown[] = [];
    await http.request(
      { url, headers: { range: 'bytes=4-' }, answer: { file, append: true } },
      { onReceived: (...figures) => received.push(figures) },
    );
    expect(await readFile(data.resolve(file), 'utf8')).toBe('0123456789');
    expect(received.at(-1)).toEqual([6, 6]);
    expect(ranges).toEqual([undefined, undefined, 'bytes=4-']);
  });

  it('is fetched from where a redirect leads, unless redirects are off', async () => {
    const url = await serve((request, response) =>
      request.url === '/new' ? response.end('here') : response.writeHead(302, { location: '/new' }).end(),
    );
    expect(await http.request({ url })).toMatchObject({ status: 200, text: 'here' });
    expect(await http.request({ url, redirects: false })).toMatchObject({ status: 302, headers: { location: '/new' } });
    // What a payment says is meant for one server, and once.
    expect(await http.request({ url, body: 'pay' })).toMatchObject({ status: 302 });
  });
});
