import { timingSafeEqual } from 'node:crypto';
import { createWriteStream, readFileSync } from 'node:fs';
import { mkdir, rename, rm } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, join, normalize, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { WebSocketServer } from 'ws';
import { PlatformFailure } from '../../contract/failure';
import type { RunningHost } from '../create_host';
import { serveFile } from './serve_file';
import { serveLink } from './serve_link';

export interface DoorOptions {
  port: number;
  /** Carried by the page's cookie; the first address of a start hands it over. */
  token: string;
  /** The token of the start before, so that a page left open finds its way back. */
  formerToken?: string;
  /** Where the built page lies. */
  page: string;
  /** What the page is told before its first call. */
  pageOptions: Record<string, unknown>;
}

export interface Door {
  port: number;
  /** Opens the client: sets the cookie and leads on to the page. */
  address: string;
  close(): Promise<void>;
}

/** The one way from a browser to the host: loopback only, and only for the page that it served itself. */
export async function openDoor(host: RunningHost, options: DoorOptions): Promise<Door> {
  const server = createServer((request, response) => {
    handle(request, response).catch((error: unknown) => {
      if (response.headersSent) return response.destroy();
      const { kind, message } = PlatformFailure.of(error);
      response.writeHead(kind === 'refused' ? 403 : kind === 'not_found' ? 404 : 500, { 'content-type': 'text/plain' });
      response.end(message);
    });
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  const authority = `127.0.0.1:${port}`;
  const cookieName = `lumacast_${port}`;
  const cookie = `${cookieName}=${options.token}; Path=/; HttpOnly; SameSite=Strict`;

  const carried = (request: IncomingMessage) =>
    request.headers.cookie
      ?.split(/; */)
      .find((one) => one.startsWith(`${cookieName}=`))
      ?.slice(cookieName.length + 1) ?? '';
  const admitted = (request: IncomingMessage) => {
    const { host: asked, origin, 'sec-fetch-site': site } = request.headers;
    if (asked !== authority) return false;
    if (origin !== undefined && origin !== `http://${authority}`) return false;
    if (site !== undefined && site !== 'same-origin' && site !== 'none') return false;
    const token = carried(request);
    return same(token, options.token) || (options.formerToken !== undefined && same(token, options.formerToken));
  };

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const path = decodeURIComponent((request.url ?? '/').split('?')[0]!);
    if (request.headers.host === authority && same(path, `/open/${options.token}`)) {
      response.writeHead(303, { 'set-cookie': cookie, location: '/', 'referrer-policy': 'no-referrer' }).end();
      return;
    }
    if (!admitted(request)) {
      response.writeHead(403, { 'content-type': 'text/plain; charset=utf-8' });
      response.end('请从启动命令显示的地址打开云帆');
      return;
    }
    if (path.startsWith('/_host/file/')) return file(request, response, path.slice('/_host/file'.length));
    for (const route of host.routes) if (path.startsWith(route.prefix)) return route.serve(request, response, path);
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      response.writeHead(405).end();
      return;
    }
    return page(request, response, path);
  }

  async function file(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const place = host.data.resolve(path);
    if (request.method === 'PUT') {
      await mkdir(dirname(place), { recursive: true });
      const beside = `${place}.part`;
      try {
        await pipeline(request, createWriteStream(beside));
        await rename(beside, place);
      } catch (error) {
        await rm(beside, { force: true });
        throw error;
      }
      response.writeHead(204).end();
      return;
    }
    // What lies here came from outside: nothing of it may run as a page of the client.
    await serveFile(request, response, place, {
      'content-security-policy': "sandbox; default-src 'none'",
      'x-content-type-options': 'nosniff',
    });
  }

  const index = () =>
    readFileSync(join(options.page, 'index.html'), 'utf8').replace(
      '<div id="root">',
      () =>
        `<script type="application/json" id="start">${JSON.stringify(options.pageOptions).replaceAll('<', '\\u003c')}</script><div id="root">`,
    );

  async function page(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    if (path === '/' || path === '/index.html') {
      response.writeHead(200, {
        'content-type': 'text/html; charset=utf-8',
        'cache-control': 'no-store',
        'set-cookie': cookie,
        'referrer-policy': 'no-referrer',
        'x-frame-options': 'DENY',
      });
      response.end(index());
      return;
    }
    const place = normalize(join(options.page, path));
    if (!place.startsWith(options.page + sep)) throw new PlatformFailure('refused', 'Outside of the page');
    await serveFile(request, response, place, {
      'cache-control': path.startsWith('/_code/') ? 'max-age=31536000, immutable' : 'max-age=60',
    });
  }

  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 * 1024, perMessageDeflate: false });
  sockets.on('headers', (headers) => headers.push(`set-cookie: ${cookie}`));
  server.on('upgrade', (request, socket, head) => {
    // A browser always names the origin of a socket; whoever leaves it out is not the page.
    if (request.url !== '/_host/link' || request.headers.origin !== `http://${authority}` || !admitted(request)) {
      socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n');
      return;
    }
    sockets.handleUpgrade(request, socket, head, (link) => serveLink(link, host.modules));
  });

  return {
    port,
    address: `http://${authority}/open/${options.token}`,
    async close() {
      for (const link of sockets.clients) link.terminate();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

function same(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}
