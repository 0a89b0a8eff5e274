/*
 * Runs a local HTTP server that shows foreign sites and plain HTML texts, each under a host name
 * of its own. admit registers a guest, opens the server on first use and returns the address for
 * the frame; requests then find their guest through the Host header, so a name that was not
 * admitted gets a 403. Page loads are fetched from the site and sent on with a script element
 * added, while other resources stream through without one. The script's questions travel back over
 * the same server to whoever listens through the module.
 */
import { createHmac, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex, Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { PlatformFailure } from '../../contract/failure';
import type { GuestQuestion, Guests } from '../../contract/guests';
import type { Settings } from '../../contract/settings';
import type { GuestFacts } from '../../guest/messages';
import type { DataDirectory } from '../storage/data_directory';
import { madeOnce } from '../storage/kept_file';
import { bundleOf } from '../workers/bundle_of';
import { errorName, fetchPage, placeOn, requestFrom, type Site } from './fetch_page';
import { GuestQuestions } from './questions';
import { scriptElement, unpacked, WithScript } from './with_script';

/** Waits until a page has begun: one that breaks off before would leave the engine's own sign of a fault. */
const begun = (page: Readable): Promise<void> =>
  new Promise((resolve, reject) => {
    // An empty page also becomes readable when it ends, so this does not wait forever on one.
    page.once('readable', resolve);
    page.once('error', reject);
  });

/**
 * admit sets either site or html, and handle relies on it: whatever has no html is taken to have a
 * site.
 */
interface Guest {
  site?: Site;
  /** A page made of a text. */
  html?: string;
  userAgent: string;
  /**
   * Set by clearCache and used up by the next page answer.
   */
  clears?: boolean;
  /** The one that went there last. */
  view?: string;
}

/**
 * A missing content type counts as HTML. An attachment is a file even when its type could be
 * shown; application/pdf is one by its type.
 */
const isShown = ({ headers }: IncomingMessage): boolean =>
  !/^attachment/i.test(headers['content-disposition'] ?? '') &&
  /^(text|image|audio|video|application\/(xhtml|xml|json))\b/i.test(headers['content-type'] ?? 'text/html');

const keptTexts = 20;

/**
 * Brings foreign pages into the client's frames. Each site gets a name below "localhost" that nobody can guess:
 * another site than the client's, so that its pages reach neither the host nor the client's storage, and always
 * the same one, so that they find their own storage again.
 */
export class GuestServer {
  private readonly guests = new Map<string, Guest>();
  private readonly questions = new GuestQuestions();
  /**
   * Names are derived from this key. Another key would give each site a new origin, where its
   * earlier storage is out of reach.
   */
  private readonly key: Buffer;
  private readonly trusted: Set<string>;
  /**
   * Kept as a promise, so that calls arriving while the server still opens share it instead of
   * opening a second one.
   */
  private server: Promise<Server> | undefined;
  private script = '';

  constructor(
    private readonly data: DataDirectory,
    settings: Settings,
  ) {
    this.key = madeOnce(
      data.system('guest.key'),
      () => randomBytes(32),
      ({ length }) => length === 32,
    );
    // Where the client's settings lead may lie on this computer; nothing else here is open to embedded pages.
    this.trusted = new Set(JSON.stringify(settings).match(/https?:\/\/[^/"\\?]+/g));
  }

  readonly module: Guests = {
    admit: async (page, options) => {
      const userAgent = options?.userAgent ?? '';
      if ('html' in page) {
        const id = this.name(`text ${userAgent} ${page.html}`);
        // A Map keeps a key's first position when it is set again; deleting it first moves the
        // text to the newest end, where forgetOldTexts spares it.
        this.guests.delete(id);
        this.guests.set(id, { html: page.html, userAgent });
        this.forgetOldTexts();
        return `http://${id}.localhost:${await this.port()}/`;
      }
      const url = URL.canParse(page.url) ? new URL(page.url) : undefined;
      if (!url || !/^https?:$/.test(url.protocol))
        throw new PlatformFailure('refused', `Not an address of the web: ${page.url}`);
      // Only origin and user agent count, so all paths of a site share one guest, while another
      // user agent gets separate storage.
      const id = this.name(`${userAgent} ${url.origin}`);
      const site = { origin: url.origin, userAgent, trusted: this.trusted.has(url.origin) };
      // The former entry is spread first so that a pending clears survives; the view is replaced
      // each time.
      this.guests.set(id, { ...this.guests.get(id), site, userAgent, view: options?.view });
      return `http://${id}.localhost:${await this.port()}${url.pathname}${url.search}${url.hash}`;
    },
    clearCache: async (address) => {
      const guest = this.guests.get(new URL(address).hostname.split('.')[0]!);
      if (guest) guest.clears = true;
    },
    // Without a signal from the caller, one that never aborts takes its place.
    listen: ({ onQuestion, signal }) => this.questions.listen(onQuestion, signal ?? new AbortController().signal),
    answer: async (id, answer) => this.questions.answer(id, answer),
  };

  async close(): Promise<void> {
    this.questions.dropAll();
    const server = await this.server?.catch(() => undefined);
    // close alone would wait for connections still in use, such as a long stream, so they are cut
    // first.
    server?.closeAllConnections();
    server?.close();
  }

  private name(text: string): string {
    // 32 hex digits hold 128 bits, and with the leading letter the name has 33 characters, within
    // the 63 that a host label may have.
    return `g${createHmac('sha256', this.key).update(text).digest('hex').slice(0, 32)}`;
  }

  private forgetOldTexts(): void {
    const texts = [...this.guests].filter(([, guest]) => guest.html !== undefined);
    // Texts stand in order of admission: of 23 the first three go, and up to 20 the slice is
    // empty. Sites are not counted.
    for (const [id] of texts.slice(0, -keptTexts)) this.guests.delete(id);
  }

  private async port(): Promise<number> {
    this.server ??= this.open();
    return ((await this.server).address() as AddressInfo).port;
  }

  private async open(): Promise<Server> {
    // Bundles are modules, which a page would only run after its own scripts.
    this.script = readFileSync(bundleOf('guest_script'), 'utf8').replace(/^export \{\s*\};?$/m, '');
    const server = createServer((request, response) => {
      this.handle(request, response).catch(() => response.destroy());
    });
    server.on('upgrade', (request, socket, head) => this.upgrade(request, socket, head));
    const listen = (port: number) =>
      new Promise<void>((resolve, reject) => {
        server.once('error', reject);
        server.listen(port, '127.0.0.1', resolve);
      });
    // The port is part of where a page's storage lies, so it stays the same while it can.
    const place = this.data.system('guest_port');
    // A missing or unreadable number becomes 0, which lets the system choose a free port.
    const former = existsSync(place) ? Number(readFileSync(place, 'utf8')) || 0 : 0;
    // If the former port is taken, any free one will do; the line below records whichever was
    // obtained.
    await listen(former).catch(() => listen(0));
    writeFileSync(place, String((server.address() as AddressInfo).port));
    return server;
  }

  private guestOf(request: IncomingMessage): Guest | undefined {
    // "g12.localhost:5000" splits into the name and "localhost:5000". A deeper name such as
    // "a.g12.localhost:5000" leaves "g12" as the rest and finds no guest.
    const [id, rest] = (request.headers.host ?? '').split('.');
    return rest === `localhost:${request.socket.localPort}` ? this.guests.get(id!) : undefined;
  }

  private async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const guest = this.guestOf(request);
    if (!guest) return void response.writeHead(403).end();
    // The two /_guest/ paths are answered before the guest's kind matters, so they work for texts
    // and sites alike and are not forwarded to a site.
    if (request.url === '/_guest/script.js') {
      response.writeHead(200, { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-cache' });
      response.end(this.script);
      return;
    }
    if (request.url === '/_guest/ask') return this.ask(request, response);
    if (guest.html !== undefined) return this.text(guest, request, response);
    // The browser states what a request is for. Only documents and frames take the way that adds
    // the script; images, styles and fetches go through part.
    const isPage = /^(document|i?frame)$/.test(String(request.headers['sec-fetch-dest']));
    if (isPage) await this.page(guest, guest.site!, request, response);
    else await this.part(guest.site!, request, response);
  }

  private async ask(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Only the guest's own script may ask in its name.
    if (request.headers.origin !== `http://${request.headers.host}`) return void response.writeHead(403).end();
    let text = '';
    for await (const chunk of request) {
      text += chunk;
      // An oversized question is cut off without an answer.
      if (text.length > 1_000_000) return void response.destroy();
    }
    const left = new AbortController();
    // Close also comes after a normal answer, when the abort no longer matters; before it, it
    // tells the question that its page has gone.
    response.on('close', () => left.abort());
    const question = JSON.parse(text) as Omit<GuestQuestion, 'id'>;
    const answer = await this.questions.ask(question, left.signal);
    response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(answer));
  }

  private text(guest: Guest, request: IncomingMessage, response: ServerResponse): void {
    if (request.url !== '/') return void response.writeHead(404).end();
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' });
    const page = new WithScript(scriptElement({ site: '', userAgent: guest.userAgent }));
    page.pipe(response);
    page.end(guest.html);
  }

  private async page(guest: Guest, site: Site, request: IncomingMessage, response: ServerResponse): Promise<void> {
    const facts: GuestFacts = { site: site.origin, userAgent: site.userAgent };
    // Stands in for the site's page with a document that holds nothing but the script element. The
    // status is 200 even for a failure, which travels in the facts instead.
    const own = (more: Partial<GuestFacts>) => {
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' });
      response.end(`<!doctype html>${scriptElement({ ...facts, ...more })}`);
    };
    let reply: IncomingMessage;
    try {
      // Asks for plain text, because a script element is to be put into it.
      reply = await fetchPage(site, request, { 'accept-encoding': 'identity' });
    } catch (error) {
      return own({ error: errorName(error) });
    }
    const headers = guestHeaders(reply, site, request);
    if (guest.clears) {
      headers['clear-site-data'] = '"cache"';
      guest.clears = false;
    }
    const status = reply.statusCode ?? 502;
    // These answers have no body into which a script could go.
    if (status === 304 || status === 204) return void response.writeHead(status, headers).end();
    // The client decides whether its view may follow to another site.
    if (status >= 300 && status < 400 && /^https?:/.test(String(headers.location))) {
      // guestHeaders has already cut a location on the same site down to its path, so one that
      // still begins with http leads elsewhere. The unused body is read away to free the
      // connection.
      reply.resume();
      return own({ redirect: String(headers.location) });
    }
    if (status < 400 && !isShown(reply)) {
      // The frame does not need the file's bytes; the client is told the address on the site
      // instead.
      reply.destroy();
      // The page from which a link led here stays as it is.
      response.writeHead(204).end();
      const url = placeOn(site, request.url).href;
      // The frame has its answer by now, so it does not wait for this question.
      await this.questions.ask(
        { view: guest.view ?? '', kind: 'file', text: url, value: '' },
        AbortSignal.timeout(5000),
      );
      return;
    }
    if (!/^(text\/html|application\/xhtml)/.test(String(reply.headers['content-type'] ?? 'text/html'))) {
      if (status >= 400) {
        // An error without HTML has no page to extend, so the script reports the status from a
        // document of our own.
        reply.resume();
        return own({ status });
      }
      // Images, JSON and the like pass unchanged.
      response.writeHead(status, headers);
      return pipeline(reply, response);
    }
    const shown = new WithScript(scriptElement({ ...facts, ...(status >= 400 && { status }) }));
    // Failures are not lost here: they surface on shown, where begun or the last pipeline meets
    // them.
    pipeline(unpacked(reply), shown).catch(() => {});
    // Handed over directly, so that a reply that breaks off also ends shown instead of leaving it
    // waiting.
    reply.once('error', (error) => shown.destroy(error));
    try {
      await begun(shown);
    } catch (error) {
      // No head has been sent yet, so an error document can still take the page's place.
      return own({ error: errorName(error) });
    }
    // The added script makes the page longer than the site announced, and its body is no longer
    // packed.
    delete headers['content-length'];
    delete headers['content-encoding'];
    response.writeHead(status, headers);
    await pipeline(shown, response);
  }

  private async part(site: Site, request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      const reply = await fetchPage(site, request);
      response.writeHead(reply.statusCode ?? 502, guestHeaders(reply, site, request));
      await pipeline(reply, response);
    } catch {
      // The page sees a failed request, as it would without us.
      response.destroy();
    }
  }

  /** Sockets of a page lead to its own site. */
  private upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const site = this.guestOf(request)?.site;
    socket.on('error', () => socket.destroy());
    // A text has no site to connect to, and a page may open sockets only through its own guest
    // address.
    if (!site || request.headers.origin !== `http://${request.headers.host}`) return void socket.destroy();
    // siteHeaders drops everything that starts with sec-, yet the handshake needs these: the
    // site's accept value is computed from the browser's key.
    const protocol = Object.fromEntries(
      Object.entries(request.headers).filter(([name]) => name.startsWith('sec-websocket-')),
    ) as Record<string, string>;
    try {
      const forward = requestFrom(site, request, { connection: 'Upgrade', upgrade: 'websocket', ...protocol });
      forward.on('error', () => socket.destroy());
      // An ordinary answer means that the site declined to switch protocols.
      forward.on('response', () => socket.destroy());
      forward.on('upgrade', (reply, far, farHead) => {
        // Names and values alternate in rawHeaders: ["Upgrade", "websocket"] becomes the line
        // "Upgrade: websocket".
        const lines = reply.rawHeaders.flatMap((name, at) => (at % 2 ? [] : [`${name}: ${reply.rawHeaders[at + 1]}`]));
        socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('\r\n')}\r\n\r\n`);
        // Both heads hold bytes that were read together with the handshake; they must go out
        // before the pipes start, or the streams would lack their beginning.
        socket.write(farHead);
        far.write(head);
        far.on('error', () => socket.destroy());
        socket.on('close', () => far.destroy());
        far.pipe(socket).pipe(far);
      });
      forward.end();
    } catch {
      // requestFrom throws at once for a blocked address, before any handler could hear of it.
      socket.destroy();
    }
  }
}

// A web view is no frame: what forbids framing, or speaks of the site's own name, stays behind.
const leftBehind =
  /^(connection|keep-alive|transfer-encoding|content-security-policy.*|x-frame-options|strict-transport-security|cross-origin-.*|alt-svc|permissions-policy)$/;

function guestHeaders(reply: IncomingMessage, site: Site, request: IncomingMessage): Record<string, string | string[]> {
  const headers: Record<string, string | string[]> = {};
  for (const [name, value] of Object.entries(reply.headers))
    if (value !== undefined && !leftBehind.test(name)) headers[name] = value;
  // The site's domain does not fit the guest's host, and a cookie inside a frame needs
  // SameSite=None with Secure. "sid=1; Domain=a.example; Path=/" becomes "sid=1; Path=/;
  // SameSite=None; Secure; Partitioned".
  const cookies = reply.headers['set-cookie']?.map(
    (cookie) =>
      `${cookie.replace(/;\s*(domain|samesite)=[^;]*|;\s*(secure|partitioned)\b/gi, '')}; SameSite=None; Secure; Partitioned`,
  );
  if (cookies) headers['set-cookie'] = cookies;
  if (reply.headers.location) {
    // Relative targets count from the requested page: "next" on /a/b leads to /a/next. On the same
    // site only the path is kept, so the browser stays on the guest's address.
    const target = new URL(reply.headers.location, placeOn(site, request.url));
    headers.location = target.origin === site.origin ? `${target.pathname}${target.search}${target.hash}` : target.href;
  }
  return headers;
}
