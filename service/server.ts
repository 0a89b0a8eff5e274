import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { handlers } from './paths';
import { defaultSettings, type ServiceSettings } from './settings';
import { BodyTooLarge, header } from './wire/body';
import { Control } from './wire/control';
import { answerDnsQuery } from './wire/discovery';
import { exchange } from './wire/exchange';
import { tamper } from './wire/tamper';
import { World } from './world/world';

export interface ServiceOptions {
  /** 0, the default, takes a free one. */
  port?: number;
  /** Where uploaded files are kept. */
  dataDirectory?: string;
  settings?: Partial<ServiceSettings>;
}

export interface RunningService {
  address: string;
  port: number;
  close(): Promise<void>;
}

/** The same content under a second path, for clients that find the first host unwell. */
const BACKUP = '/backup';

export async function startService(options: ServiceOptions = {}): Promise<RunningService> {
  const settings = { ...defaultSettings, ...options.settings };
  let world = new World(settings);
  const control = new Control(() => {
    world = new World(settings);
  });
  let address = '';

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(`http://service${request.url?.startsWith('/') ? request.url : '/'}`);
    if (url.pathname.startsWith('/_control/')) return control.answer(request, response, url);

    const path = url.pathname;
    const rule = control.take(path);
    const seen = control.note(request, path, url.search);
    if (rule?.delay) await wait(rule.delay);
    if (rule?.cut) tamper(response, rule);

    const handler = handlers[path];
    if (handler && request.method === 'POST') {
      return exchange(request, response, handler, { path, world, address, rule, seen });
    }
    if (rule?.damaged) tamper(response, rule);
    if (rule?.status) {
      response.writeHead(rule.status, { 'content-type': 'text/plain; charset=utf-8' }).end(rule.error ?? '');
      return;
    }
    const place = path.startsWith(`${BACKUP}/`) ? path.slice(BACKUP.length) : path;
    if (place === '/' || place === '/status') {
      response.writeHead(200, { 'content-type': 'application/json' }).end('{"status":"ok"}');
      return;
    }
    if (path === '/dns-query') {
      answerDnsQuery(response, url.searchParams, address.replace('http://', ''), settings);
      return;
    }
    response.writeHead(404, { 'content-type': 'application/json' }).end('{"error":"not found"}');
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      const status = error instanceof BodyTooLarge ? 413 : 500;
      if (status === 500 && !request.destroyed) console.error(`${request.url}:`, error);
      if (response.headersSent || header(request, 'expect') !== '') response.destroy();
      else response.writeHead(status, { connection: 'close' }).end();
    });
  });
  // Longer than clients keep a connection, so that none is closed under a request.
  server.keepAliveTimeout = 75_000;

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  address = `http://127.0.0.1:${port}`;

  return {
    address,
    port,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
