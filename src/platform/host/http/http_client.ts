import { mkdir, open } from 'node:fs/promises';
import { isIP } from 'node:net';
import { dirname } from 'node:path';
import { Readable } from 'node:stream';
import { Agent, buildConnector, type Dispatcher, interceptors } from 'undici';
import { type FailureKind, PlatformFailure } from '../../contract/failure';
import type { HttpClient, HttpOptions, HttpReply, HttpRequest } from '../../contract/http';
import type { DataDirectory } from '../storage/data_directory';
import { saveWhole } from '../storage/write_file';
import { classify } from './failures';
import { type Incoming, IncomingReply } from './incoming_reply';
import { Progress } from './progress';
import { toPieces, usualPiece } from './request_body';

export interface ClosableHttpClient extends HttpClient {
  close(): Promise<void>;
}

/** What the service of this very phone knows its host by. */
export interface Pass {
  origin: string;
  key: string;
}

export function createHttpClient(data: DataDirectory, pass?: Pass): ClosableHttpClient {
  const pools = new Map<number, { plain: Dispatcher; following: Dispatcher }>();
  const pool = (connectTimeout: number) => {
    let found = pools.get(connectTimeout);
    if (!found) {
      const connect = buildConnector({ timeout: connectTimeout });
      const plain = new Agent({
        keepAliveTimeout: 15_000,
        connections: 64,
        // The certificate has to be that of the address, whatever name the `host` header gives.
        connect: (options, done) =>
          connect({ ...options, servername: isIP(options.hostname) ? '' : options.hostname }, done),
      });
      found = { plain, following: plain.compose(interceptors.redirect({ maxRedirections: 5 })) };
      pools.set(connectTimeout, found);
    }
    return found;
  };

  return {
    request: (request, options = {}) => {
      const { plain, following } = pool(request.timeouts?.connect ?? 10_000);
      const isOwn = pass && URL.canParse(request.url) && new URL(request.url).origin === pass.origin;
      const headers = isOwn ? { ...request.headers, authorization: `Bearer ${pass.key}` } : request.headers;
      const dispatcher = request.redirects === false || request.body ? plain : following;
      return new Exchange(data, { ...request, headers }, options).run(dispatcher);
    },
    async close() {
      await Promise.all([...pools.values()].map(({ plain }) => plain.destroy()));
    },
  };
}

/** Bytes of a reply that is kept in memory until it is whole. */
const largestHeld = 64 * 2 ** 20;

const lowerCase = (headers: Record<string, string> = {}) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));

const reasonOf = ({ reason }: AbortSignal) => (reason instanceof Error ? reason.message : String(reason ?? ''));

/** One request and its reply; every way it can end names its kind. */
class Exchange {
  private readonly incoming: IncomingReply;
  private readonly timers: NodeJS.Timeout[] = [];
  private reason: PlatformFailure | undefined;
  private length = 0;
  private readonly sent: Progress;
  private readonly received: Progress;

  constructor(
    private readonly data: DataDirectory,
    private readonly request: HttpRequest,
    private readonly options: HttpOptions,
  ) {
    this.sent = new Progress(options.onSent);
    this.received = new Progress(options.onReceived);
    const { answer = 'text' } = request;
    const isHeld = answer === 'text' || answer === 'bytes';
    const { largest = isHeld ? largestHeld : Number.POSITIVE_INFINITY } = request;
    let [status, total] = [0, -1];
    this.incoming = new IncomingReply({
      onStart: options.onStart,
      isStreamed: (status) => answer === 'stream' || (typeof answer === 'object' && status >= 200 && status < 300),
      onHead: (answered, headers) => {
        status = answered;
        total = Number(headers['content-length'] ?? -1);
      },
      onChunk: (chunk) => {
        this.length += chunk.length;
        this.received.report(this.length, total);
        if (Math.max(this.length, total) > largest)
          this.end('bad_response', `A reply of more than ${largest} bytes`, status);
      },
    });
  }

  async run(dispatcher: Dispatcher): Promise<HttpReply> {
    const { request } = this;
    const { signal } = this.options;
    const { head, receive = 0, total } = request.timeouts ?? {};
    const cancel = () => this.end('cancelled', reasonOf(signal!));
    if (signal?.aborted) throw new PlatformFailure('cancelled', reasonOf(signal));
    signal?.addEventListener('abort', cancel, { once: true });
    if (total) this.after(total, 'receive_timeout', `No whole reply within ${total} ms`);
    let content: string | Uint8Array | Readable | null = null;
    try {
      const { origin, pathname, search } = new URL(request.url);
      const body = request.body === undefined ? undefined : await this.body(request.body);
      content = body?.content ?? null;
      const options = {
        origin,
        path: pathname + search,
        method: request.method ?? (body ? 'POST' : 'GET'),
        headers: { ...body?.headers, ...lowerCase(request.headers) },
        body: content,
        headersTimeout: head ?? receive,
        bodyTimeout: receive,
      };
      dispatcher.dispatch(options, this.incoming);
      const result = await this.receive(await this.incoming.reply);
      await Promise.all([this.sent.settled(), this.received.settled()]);
      return result;
    } catch (error) {
      throw this.reason ?? classify(error);
    } finally {
      if (content instanceof Readable) content.destroy();
      for (const timer of this.timers) clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
    }
  }

  private end(kind: FailureKind, message: string, status?: number): void {
    this.reason ??= new PlatformFailure(kind, message, status);
    this.incoming.abort(this.reason);
  }

  private after(milliseconds: number, kind: FailureKind, message: string): NodeJS.Timeout {
    const timer = setTimeout(() => this.end(kind, message), milliseconds);
    this.timers.push(timer);
    return timer;
  }

  private async body(body: NonNullable<HttpRequest['body']>) {
    const pieces = await toPieces(body, this.data);
    const headers = { ...pieces.headers, 'content-length': String(pieces.length) };
    // A small one leaves together with the request's head.
    if ((typeof body === 'string' || body instanceof Uint8Array) && pieces.length <= usualPiece && !this.options.onSent)
      return { headers, content: body };

    const { send: limit } = this.request.timeouts ?? {};
    const begin = () => limit && this.after(limit, 'send_timeout', `The body was not sent within ${limit} ms`);
    const { sent: progress } = this;
    // Read once the connection stands; the next piece is asked for when the one before has left.
    async function* content() {
      const timer = begin();
      let sent = 0;
      for await (const piece of pieces.content()) {
        yield piece;
        sent += piece.byteLength;
        progress.report(sent, pieces.length);
      }
      if (timer) clearTimeout(timer);
    }
    return { headers, content: Readable.from(content(), { objectMode: false }) };
  }

  private async receive({ status, headers, body }: Incoming): Promise<HttpReply> {
    const { answer = 'text' } = this.request;
    const result = { status, headers, length: this.length };
    await this.options.onHead?.(status, headers);
    if (Buffer.isBuffer(body))
      return answer === 'bytes' ? { ...result, bytes: body } : { ...result, text: body.toString('utf8') };
    if (typeof answer === 'object') await this.save(body, answer);
    // A listener across the link takes a chunk at its own pace, and the service is read no faster.
    else for await (const chunk of body) await this.options.onChunk?.(chunk);
    return { ...result, length: this.length };
  }

  private async save(content: AsyncIterable<Buffer>, { file, append }: { file: string; append?: boolean }) {
    const place = this.data.resolve(file);
    if (!append) return saveWhole(place, content);
    await mkdir(dirname(place), { recursive: true });
    const target = await open(place, 'a');
    try {
      // Each chunk is in the file before the next is read, so that a broken download goes on from there.
      for await (const chunk of content) await target.appendFile(chunk);
    } finally {
      await target.close();
    }
  }
}
