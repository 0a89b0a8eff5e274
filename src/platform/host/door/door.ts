import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import { readTheme, themeOf } from '@/domain/themes';
import { PlatformFailure } from '../../contract/failure';
import { largestMessage, takenAway } from '../../link/protocol';
import type { RunningHost } from '../create_host';
import { saveWhole } from '../storage/write_file';
import { Lock } from './lock';
import type { PageSource } from './page_source';
import { serveFile } from './serve_file';
import { serveLink } from './serve_link';

interface DoorOptions {
  port: number;
  /** The port is open already, as this file of the process. */
  file?: number;
  /** Any of them lets a browser in; the first is handed out. */
  tokens: string[];
  page: PageSource;
  /** What the page is told before its first call. */
  pageOptions: Record<string, unknown>;
}

export interface Door {
  port: number;
  /** Opens the client in a browser that has not been here before. */
  address: string;
  close(): Promise<void>;
}

/**
 * Goes to the client from a page of its own. After a click on another site, or a reload of the browser's own page for
 * a host that was away, only such a request carries the cookie; a redirect does not.
 */
const leadsOn = '<!doctype html><script>location.replace("/")</script>';
const ledOn = { 'content-type': 'text/html', 'cache-control': 'no-store', 'x-frame-options': 'DENY' };

const statuses: Partial<Record<string, number>> = { refused: 403, not_found: 404 };

/** The one way from a browser to the host. */
export async function openDoor(host: RunningHost, options: DoorOptions): Promise<Door> {
  const server = createServer((request, response) => {
    handle(request, response).catch((error: unknown) => {
      if (response.headersSent) return response.destroy();
      const { kind, message } = PlatformFailure.of(error);
      response.writeHead(statuses[kind] ?? 500, { 'content-type': 'text/plain; charset=utf-8' }).end(message);
    });
  });
  // A large file may take its time on the way in.
  server.requestTimeout = 0;
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    const { port, file } = options;
    server.listen(file === undefined ? { port, host: '127.0.0.1' } : { fd: file }, resolve);
  });
  const { port } = server.address() as AddressInfo;
  const lock = new Lock(`127.0.0.1:${port}`, options.tokens);
  const { page } = options;

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader('cross-origin-resource-policy', 'same-origin');
    response.setHeader('referrer-policy', 'no-referrer');
    const path = pathOf(request);
    if (lock.opens(request, path)) {
      response.writeHead(200, { ...ledOn, 'set-cookie': lock.cookie }).end(leadsOn);
      return;
    }
    if (lock.mayKnow(request)) {
      response.writeHead(403, ledOn).end(leadsOn);
      return;
    }
    if (!lock.admits(request)) {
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
    if (path !== '/' && path !== '/index.html') return page.serve(request, response, path);
    response.writeHead(200, {
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
      'set-cookie': lock.cookie,
      'x-frame-options': 'DENY',
    });
    const record = await host.modules.preferences.get('local_data');
    response.end(withTheme(withOptions(await page.index(), options.pageOptions), String(record)));
  }

  async function file(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const place = host.data.resolve(path);
    if (request.method === 'PUT') {
      await saveWhole(place, request);
      response.writeHead(204).end();
      return;
    }
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      response.writeHead(405).end();
      return;
    }
    // What lies here came from outside: nothing of it may run as a page of the client.
    await serveFile(request, response, place, {
      'content-security-policy': "sandbox; default-src 'none'",
      'x-content-type-options': 'nosniff',
    });
  }

  const sockets = new WebSocketServer({ noServer: true, maxPayload: largestMessage, perMessageDeflate: false });
  sockets.on('headers', (headers) => headers.push(`set-cookie: ${lock.cookie}`));
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    const [path, query] = (request.url ?? '').split('?');
    if (!lock.admitsSocket(request)) socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n');
    else if (path === '/_host/link')
      sockets.handleUpgrade(request, socket, head, (link) => {
        if (takesPhone(link, Number(new URLSearchParams(query).get('opened')))) serveLink(link, host.modules);
      });
    else if (page.upgrade) page.upgrade(request, socket, head);
    else socket.end('HTTP/1.1 404 Not Found\r\nconnection: close\r\n\r\n');
  });

  /**
   * A phone has one client. The page that was opened last has it, in whatever browser, and the one before is told: two
   * of them would write their records over each other's.
   */
  let owner: { link: WebSocket; opened: number } | undefined;
  function takesPhone(link: WebSocket, opened: number): boolean {
    if (opened < (owner?.opened ?? 0)) {
      link.close(takenAway);
      return false;
    }
    // The same page comes back with a new link after a broken one.
    if (owner && opened > owner.opened) owner.link.close(takenAway);
    owner = { link, opened };
    return true;
  }

  return {
    port,
    address: lock.address,
    async close() {
      for (const link of sockets.clients) link.terminate();
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await Promise.all([closed, page.close?.()]);
    },
  };
}

function pathOf(request: IncomingMessage): string {
  try {
    return decodeURIComponent((request.url ?? '/').split('?')[0]!);
  } catch {
    throw new PlatformFailure('refused', 'Not an address of this host');
  }
}

const withOptions = (index: string, options: Record<string, unknown>): string =>
  index.replace(
    '<div id="root">',
    (root) =>
      `<script type="application/json" id="start">${JSON.stringify(options).replaceAll('<', '\\u003c')}</script>${root}`,
  );

/** Nothing is drawn in other colours than the person has chosen, though the page reads its record only later. */
function withTheme(index: string, record: string): string {
  const mode = readTheme(/"theme":"(\w+)"/.exec(record)?.[1] ?? '');
  const { isDark } = themeOf(mode);
  if (isDark === undefined) return index;
  return index.replace('<html', `<html data-theme="${isDark ? 'dark' : 'light'}" data-colours="${mode}"`);
}
