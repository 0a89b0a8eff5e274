/*
 * Runs the HTTP service on the loopback address. startService builds the memory, the files, the
 * delivery and the world in this order, since each is handed some of the earlier ones. A request
 * then passes the check of who asks, the control door and the rules for its path, and goes to the
 * first that knows it: encrypted handlers, uploads, streams, monitoring, and at last plain files
 * and pages. A reset replaces the world and may replace the delivery, so the code reads these
 * variables at each request instead of keeping their values.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Delivery } from './delivery';
import { WorldMemory } from './memory/world_memory';
import { servePage } from './pages';
import { handlers, streams, uploads } from './paths';
import { defaultSettings, type ServiceSettings } from './settings';
import { serveBinary } from './wire/binaries';
import { BodyTooLarge, readBody } from './wire/body';
import { Control } from './wire/control';
import { answerDnsQuery } from './wire/discovery';
import { exchange, receive } from './wire/exchange';
import { pace } from './wire/line';
import { isNeighbour } from './wire/neighbours';
import { tamper } from './wire/tamper';
import { Files } from './world/files';
import { World } from './world/world';

export interface ServiceOptions {
  /** 0, the default, takes a free one. */
  port?: number;
  /** Where uploaded files are kept; a temporary directory otherwise. */
  dataDirectory?: string;
  settings?: Partial<ServiceSettings>;
  /** What people do outlives the service, in the data directory. */
  remembers?: boolean;
  /** False keeps the door shut through which tests change the world. */
  control?: boolean;
  /** Only this user of the computer is answered, where the system tells who asks, and whoever brings this key. */
  key?: string;
}

export interface RunningService {
  address: string;
  port: number;
  close(): Promise<void>;
}

/** The same content under a second path, for clients that find the first host unwell. */
const BACKUP = '/backup';
const MONITORING = ['/api/monitoring/crash', '/api/monitoring/performance'];

const json = (response: ServerResponse, status: number, value: object) => {
  response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(value));
};

export async function startService(options: ServiceOptions = {}): Promise<RunningService> {
  const settings = { ...defaultSettings, ...options.settings };
  // Needs both options: without a directory there is nowhere to remember, and `remembers` alone
  // does nothing.
  const memory =
    options.remembers && options.dataDirectory ? new WorldMemory(join(options.dataDirectory, 'world.json')) : undefined;
  const files = new Files(options.dataDirectory, memory?.isThere);
  let delivery = new Delivery(settings);
  let world = new World(settings, files, delivery, memory?.secret);
  memory?.join(world);
  // Empty until the server listens. Requests cannot come earlier, so they see the full address.
  let address = '';

  // Memory and files are emptied before the new world is built. The new one gets no secret from
  // memory, unlike the first.
  function reset() {
    memory?.forget();
    files.clear();
    if (world.hasOwnPictures) delivery = new Delivery(settings);
    world = new World(settings, files, delivery);
  }
  // Gets a function, since a world passed by value would be the old one after a reset.
  const control = new Control(() => world, reset);

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (options.key && (await isNeighbour(request, options.key))) {
      return json(response, 403, { error: 'this service answers whoever started it' });
    }
    // Drops repeated slashes at the start, so "//video/list" is found as "/video/list".
    const url = new URL(`http://service/${(request.url ?? '').replace(/^\/+/, '')}`);
    // Stands before the rules and notes, so that requests to the door itself neither use up a rule
    // nor appear among the noted ones.
    if (options.control !== false && url.pathname.startsWith('/_control/')) {
      return control.answer(request, response, url);
    }

    const path = url.pathname;
    const rule = control.take(path);
    const seen = control.note(request, path, url.search);
    // Has to wrap the response before anything is written to it.
    if (rule?.hold || control.line.isSlow) pace(response, control.line, rule?.hold);
    // What has been received whole is carried out also when nobody waits for it any more.
    if (!(request.method === 'POST' && handlers[path])) await rule?.late;
    // Cutting is set up before the handlers, which write their answers themselves. Damage is left
    // to them, as they get the rule; the later call covers the other answers.
    if (rule?.cut) tamper(response, rule);

    if (request.method === 'POST') {
      const around = { path, world, address, rule, seen, save: async () => memory?.saveMoney() };
      const handler = handlers[path];
      if (handler) return exchange(request, response, handler, around);
      const upload = uploads[path];
      if (upload) return receive(request, response, upload, around);
    }
    if (rule?.damaged && !rule.cut) tamper(response, rule);
    if (rule?.status) return json(response, rule.status, { error: rule.error ?? '' });
    const stream = request.method === 'POST' ? streams[path] : undefined;
    if (stream) return stream(request, response, world);
    if (request.method === 'POST' && MONITORING.includes(path)) {
      // The limit of 4 << 20 is 4,194,304 bytes; a body beyond it ends as 413.
      seen.params = JSON.parse((await readBody(request, 4 << 20)).toString());
      return json(response, 200, { success: true, code: 1 });
    }
    return answerPlain(request, response, url);
  }

  async function answerPlain(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    // "/backup/status" is served as "/status". Rules and notes have used the full path by now, so
    // a rule for one host does not touch the other.
    const path = url.pathname.startsWith(`${BACKUP}/`) ? url.pathname.slice(BACKUP.length) : url.pathname;
    if (path === '/' || path === '/status') return json(response, 200, { status: 'ok' });
    if (path === '/dns-query') {
      answerDnsQuery(response, url.searchParams, address.replace('http://', ''), settings);
      return;
    }
    // The first that returns true has answered, and the rest are not asked.
    const isServed =
      delivery.answer(request, response, path) ||
      files.answer(request, response, path) ||
      serveBinary(request, response, path, world.release.signingKey);
    if (isServed) return;
    if (await servePage(request, response, url, { world, address })) return;
    json(response, 404, { error: 'not found' });
  }

  const server = createServer((request, response) => {
    // A POST may have changed the world. "close" also comes when the client leaves early, so such
    // changes are not missed.
    if (request.method === 'POST') response.once('close', () => memory?.touch());
    answer(request, response).catch((error: unknown) => {
      const status = error instanceof BodyTooLarge ? 413 : 500;
      // A client that hung up is no error worth a line in the output.
      if (status === 500 && !request.destroyed) console.error(`${request.url}:`, error);
      // Once the headers are out, the status cannot change. Breaking the connection shows the
      // client that the answer is incomplete.
      if (response.headersSent) response.destroy();
      else response.writeHead(status, { connection: 'close' }).end();
    });
  });
  // Longer than clients keep a connection, so that none is closed under a request.
  server.keepAliveTimeout = 75_000;
  // Large uploads may take their time.
  server.requestTimeout = 0;

  // Rejects when listening fails, for instance because the port is taken.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  address = `http://127.0.0.1:${port}`;

  return {
    address,
    port,
    // Stops taking connections, then ends the open ones, or idle ones could hold up the close. The
    // memory is closed after that, when no new request can come in.
    close: async () => {
      await new Promise((resolve) => {
        server.close(resolve);
        server.closeAllConnections();
      });
      await memory?.close();
      files.close();
    },
  };
}
