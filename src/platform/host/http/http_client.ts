import { mkdir, open } from 'node:fs/promises';
import { isIP } from 'node:net';
import { dirname } from 'node:path';
import { Readable } from 'node:stream';
import { Agent, buildConnector, type Dispatcher, interceptors, request as send } from 'undici';
import { type FailureKind, PlatformFailure } from '../../contract/failure';
import type { HttpClient, HttpOptions, HttpReply, HttpRequest } from '../../contract/http';
import type { DataDirectory } from '../storage/data_directory';
import { saveWhole } from '../storage/write_file';
import { classify } from './failures';
import { Progress } from './progress';
import { toPieces, usualPiece } from './request_body';

export interface ClosableHttpClient extends HttpClient {
  close(): Promise<void>;
}

export function createHttpClient(data: DataDirectory): ClosableHttpClient {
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
      return new Exchange(data, request, options).run(request.redirects === false ? plain : following);
    },
    async close() {
      await Promise.all([...pools.values()].map(({ plain }) => plain.destroy()));
    },
  };
}

const lowerCase = (headers: Record<string, string> = {}) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));

const reasonOf = ({ reason }: AbortSignal) => (reason instanceof Error ? reason.message : String(reason ?? ''));

/** The whole body; most are one chunk, which needs no machinery for waiting. */
async function collect(body: Readable, onChunk: (chunk: Buffer) => void): Promise<Buffer> {
  const chunks: Buffer[] = [];
  await new Promise((resolve, reject) => {
    body.on('end', resolve).on('error', reject);
    body.on('data', (chunk: Buffer) => {
      onChunk(chunk);
      chunks.push(chunk);
    });
  });
  return chunks.length === 1 ? chunks[0]! : Buffer.concat(chunks);
}

/** One request and its reply; every way it can end names its kind. */
class Exchange {
  private readonly abort = new AbortController();
  private readonly timers: NodeJS.Timeout[] = [];
  private reason: PlatformFailure | undefined;
  private readonly sent: Progress;
  private readonly received: Progress;

  constructor(
    private readonly data: DataDirectory,
    private readonly request: HttpRequest,
    private readonly options: HttpOptions,
  ) {
    this.sent = new Progress(options.onSent);
    this.received = new Progress(options.onReceived);
  }

  async run(dispatcher: Dispatcher): Promise<HttpReply> {
    const { request } = this;
    const { signal } = this.options;
    const { head, receive = 0, total } = request.timeouts ?? {};
    const cancel = () => this.end('cancelled', reasonOf(signal!));
    if (signal?.aborted) throw new PlatformFailure('cancelled', reasonOf(signal));
    signal?.addEventListener('abort', cancel, { once: true });
    if (total) this.after(total, 'receive_timeout', `No whole reply within ${total} ms`);
    try {
      const body = request.body === undefined ? undefined : await this.body(request.body);
      const reply = await send(request.url, {
        method: request.method ?? (body ? 'POST' : 'GET'),
        headers: { ...body?.headers, ...lowerCase(request.headers) },
        body: body?.content ?? null,
        signal: this.abort.signal,
        headersTimeout: head ?? receive,
        bodyTimeout: receive,
        dispatcher,
      });
      const result = await this.receive(reply);
      await Promise.all([this.sent.settled(), this.received.settled()]);
      return result;
    } catch (error) {
      throw this.reason ?? classify(error);
    } finally {
      for (const timer of this.timers) clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
    }
  }

  private end(kind: FailureKind, message: string, status?: number): void {
    this.reason ??= new PlatformFailure(kind, message, status);
    this.abort.abort(this.reason);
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

  private async receive(reply: Dispatcher.ResponseData): Promise<HttpReply> {
    const { answer = 'text' } = this.request;
    const headers = Object.fromEntries(
      Object.entries(reply.headers).map(([name, value]) => [
        name.toLowerCase(),
        Array.isArray(value) ? value.join(', ') : (value ?? ''),
      ]),
    );
    const result: HttpReply = { status: reply.statusCode, headers, length: 0 };
    await this.options.onHead?.(result.status, headers);

    const total = Number(headers['content-length'] ?? -1);
    const { largest = Number.POSITIVE_INFINITY } = this.request;
    const count = (chunk: Buffer) => {
      result.length += chunk.length;
      this.received.report(result.length, total);
      if (Math.max(result.length, total) > largest)
        this.end('bad_response', `A reply of more than ${largest} bytes`, result.status);
    };
    const isSaved = typeof answer === 'object' && result.status >= 200 && result.status < 300;
    if (!isSaved && answer !== 'stream') {
      const bytes = await collect(reply.body, count);
      return answer === 'bytes' ? { ...result, bytes } : { ...result, text: bytes.toString('utf8') };
    }
    async function* counted() {
      for await (const chunk of reply.body as AsyncIterable<Buffer>) {
        count(chunk);
        yield chunk;
      }
    }
    if (isSaved) await this.save(counted(), answer);
    // A listener across the link takes a chunk at its own pace, and the service is read no faster.
    else for await (const chunk of counted()) await this.options.onChunk?.(chunk);
    return result;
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
