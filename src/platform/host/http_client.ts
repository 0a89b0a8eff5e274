/*
 * Sends HTTP requests through undici and reports failures as a PlatformFailure with its kind.
 * Connection pools are shared between requests, while each request gets an exchange of its own
 * that holds its abort signal and timers. An exchange prepares the body and measures it, sends it,
 * then reads the reply as text, bytes, a stream of chunks or a file. Cancelling and the time
 * limits on sending and on the whole exchange meet in that one signal, and the first of them to
 * strike names the failure.
 */
import { randomBytes } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { mkdir, rename, rm, stat } from 'node:fs/promises';
import { dirname } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { Agent, type Dispatcher, interceptors, request as send } from 'undici';
import { type FailureKind, PlatformFailure } from '../contract/failure';
import type { HttpBody, HttpClient, HttpOptions, HttpPart, HttpReply, HttpRequest } from '../contract/http';
import type { DataDirectory } from './storage/data_directory';

const pieceSize = 64 * 1024;

export interface ClosableHttpClient extends HttpClient {
  close(): Promise<void>;
}

export function createHttpClient(data: DataDirectory): ClosableHttpClient {
  // The connect timeout belongs to an agent and not to a single request, so there is one agent for
  // each value in use. Requests with the same value share its idle connections.
  const agents = new Map<number, Dispatcher>();
  const agent = (connect: number) => {
    let found = agents.get(connect);
    if (!found) {
      found = new Agent({ connect: { timeout: connect }, keepAliveTimeout: 30_000, connections: 64 });
      agents.set(connect, found);
    }
    return found;
  };
  // Each agent gets at most one wrapper that follows redirects. It sends through the plain agent,
  // so both use the same connections and only the plain ones need closing.
  const following = new WeakMap<Dispatcher, Dispatcher>();
  const dispatcher = (connect: number, redirects: boolean) => {
    const plain = agent(connect);
    if (!redirects) return plain;
    let found = following.get(plain);
    if (!found) {
      found = plain.compose(interceptors.redirect({ maxRedirections: 5 }));
      following.set(plain, found);
    }
    return found;
  };

  return {
    request: (request, options = {}) => new Exchange(data, request, options).run(dispatcher),
    async close() {
      // Destroying does not wait: requests still under way fail, and so do later ones that would
      // use these agents.
      await Promise.all([...agents.values()].map((one) => one.destroy()));
    },
  };
}

/** One request and its reply; every way it can end names its kind. */
class Exchange {
  private readonly abort = new AbortController();
  private readonly timers = new Set<NodeJS.Timeout>();
  /**
   * Set by the first cause only. If the total time runs out and the caller cancels a moment later,
   * the failure stays a receive_timeout.
   */
  private reason: PlatformFailure | undefined;

  constructor(
    private readonly data: DataDirectory,
    private readonly request: HttpRequest,
    private readonly options: HttpOptions,
  ) {}

  async run(dispatcher: (connect: number, redirects: boolean) => Dispatcher): Promise<HttpReply> {
    const { request, options } = this;
    const { connect = 10_000, receive = 0, total } = request.timeouts ?? {};
    const cancel = () => this.end('cancelled', messageOf(options.signal?.reason));
    // A signal that has already fired does not fire again for a new listener, so it is asked
    // first. Nothing is awaited between the two lines, so no cancelling slips through.
    if (options.signal?.aborted) throw new PlatformFailure('cancelled', messageOf(options.signal.reason));
    options.signal?.addEventListener('abort', cancel, { once: true });
    // Starts before the body is prepared and runs until the reply has been read or saved. A total
    // of 0 sets no limit, just like none at all.
    if (total) this.after(total, 'receive_timeout', `No whole reply within ${total} ms`);
    try {
      const body = request.body === undefined ? undefined : await this.body(request.body);
      const reply = await send(request.url, {
        method: request.method ?? (body ? 'POST' : 'GET'),
        headers: { ...body?.headers, ...request.headers },
        body: body?.content ?? null,
        signal: this.abort.signal,
        headersTimeout: receive,
        bodyTimeout: receive,
        dispatcher: dispatcher(connect, request.redirects !== false),
      });
      // The await keeps the timers and the cancel listener alive while the reply is read, and lets
      // the catch below name what fails there.
      return await this.receive(reply);
    } catch (error) {
      // After an abort the error that arrives here may be any stream's way of saying that it was
      // stopped, so the recorded reason goes first.
      throw this.reason ?? classify(error);
    } finally {
      for (const timer of this.timers) clearTimeout(timer);
      options.signal?.removeEventListener('abort', cancel);
    }
  }

  private end(kind: FailureKind, message: string): void {
    this.reason ??= new PlatformFailure(kind, message);
    this.abort.abort(this.reason);
  }

  private after(milliseconds: number, kind: FailureKind, message: string): NodeJS.Timeout {
    const timer = setTimeout(() => this.end(kind, message), milliseconds);
    this.timers.add(timer);
    return timer;
  }

  private async body(
    body: HttpBody,
  ): Promise<{ content: string | Uint8Array | Readable; headers: Record<string, string> }> {
    const { send: limit } = this.request.timeouts ?? {};
    // Time spent on measuring files counts too. The timer is cleared once the last piece has been
    // taken, or in run when the exchange ends before that.
    const timer = limit ? this.after(limit, 'send_timeout', `The body was not sent within ${limit} ms`) : undefined;
    if (typeof body === 'string' || body instanceof Uint8Array) {
      // Counts bytes, not characters: é is one character but two bytes in UTF-8, and
      // content-length needs the bytes.
      const length = typeof body === 'string' ? Buffer.byteLength(body) : body.byteLength;
      // A small body leaves with the request's head, so its time is over when the reply begins.
      if (length <= pieceSize && !this.options.onSent) {
        if (timer) clearTimeout(timer);
        return { content: body, headers: {} };
      }
      const bytes = typeof body === 'string' ? Buffer.from(body) : body;
      return this.counted(pieces(bytes, pieceSize), length, timer, {});
    }
    if ('file' in body) {
      const place = this.data.resolve(body.file);
      const start = body.offset ?? 0;
      // Cuts the wanted range to what the file holds. With 100 bytes, an offset of 90 and a length
      // of 50, 10 remain; an offset of 120 gives 0 and not -20.
      const length = Math.max(0, Math.min((await stat(place)).size - start, body.length ?? Number.POSITIVE_INFINITY));
      const content =
        length === 0
          ? []
          : createReadStream(place, { start, end: start + length - 1, highWaterMark: body.pieceSize ?? pieceSize });
      return this.counted(content, length, timer, {});
    }
    const boundary = `----lumacast${randomBytes(12).toString('hex')}`;
    const parts = await Promise.all(body.parts.map((part) => this.part(part, boundary)));
    const tail = Buffer.from(`--${boundary}--\r\n`);
    const length = parts.reduce((sum, part) => sum + part.length, tail.length);
    async function* content() {
      // One part after the other, in the order that the length was summed up. A part's file is
      // opened only when its turn comes.
      for (const part of parts) yield* part.content();
      yield tail;
    }
    return this.counted(content(), length, timer, { 'content-type': `multipart/form-data; boundary=${boundary}` });
  }

  private async part(part: HttpPart, boundary: string) {
    const quote = (text: string) => text.replace(/[\r\n"]/g, (char) => encodeURIComponent(char));
    let head = `--${boundary}\r\ncontent-disposition: form-data; name="${quote(part.name)}"`;
    if ('filename' in part)
      head += `; filename="${quote(part.filename)}"\r\ncontent-type: ${(part.type ?? 'application/octet-stream').replace(/[\r\n]/g, '')}`;
    const start = Buffer.from(`${head}\r\n\r\n`);
    // This line break belongs to the boundary that follows and not to the part's content, but it
    // still counts towards the length.
    const end = Buffer.from('\r\n');
    const place = 'file' in part ? this.data.resolve(part.file) : undefined;
    const bytes = 'value' in part ? Buffer.from(part.value) : 'bytes' in part ? part.bytes : new Uint8Array();
    const length = place ? (await stat(place)).size : bytes.byteLength;
    return {
      length: start.length + length + end.length,
      async *content() {
        yield start;
        if (place) yield* createReadStream(place, { highWaterMark: pieceSize });
        else yield bytes;
        yield end;
      },
    };
  }

  private counted(
    source: AsyncIterable<Uint8Array> | Iterable<Uint8Array>,
    length: number,
    timer: NodeJS.Timeout | undefined,
    headers: Record<string, string>,
  ) {
    const { onSent } = this.options;
    async function* content() {
      let sent = 0;
      for await (const chunk of source) {
        yield chunk;
        // Runs when the reader comes back for the next piece, so it counts what the stream has
        // taken and not what the other side has received. A body of 150000 bytes in memory reports
        // 65536, 131072 and 150000; an empty one reports nothing.
        sent += chunk.byteLength;
        onSent?.(sent, length);
      }
      if (timer) clearTimeout(timer);
    }
    return {
      content: Readable.from(content(), { objectMode: false }),
      headers: { ...headers, 'content-length': String(length) },
    };
  }

  private async receive(reply: Dispatcher.ResponseData): Promise<HttpReply> {
    const { answer = 'text' } = this.request;
    const { onReceived, onHead, onChunk } = this.options;
    // Names become lower case so that the lookup below finds them. Of a header that came several
    // times only the first value is kept.
    const headers = Object.fromEntries(
      Object.entries(reply.headers).map(([name, value]) => [
        name.toLowerCase(),
        Array.isArray(value) ? value[0]! : (value ?? ''),
      ]),
    );
    // Without a content-length, onReceived is told -1 as the expected size.
    const expected = Number(headers['content-length'] ?? -1);
    const result: HttpReply = { status: reply.statusCode, headers, length: 0 };
    onHead?.(result.status, headers);

    // With nobody to tell about progress the text is read in one go, and its length is taken from
    // the bytes. The other ways below count in result.length as the chunks pass.
    if (answer === 'text' && !onReceived) {
      const bytes = Buffer.from(await reply.body.arrayBuffer());
      return { ...result, text: bytes.toString('utf8'), length: bytes.length };
    }
    const counted = async function* (source: AsyncIterable<Buffer>) {
      for await (const chunk of source) {
        result.length += chunk.length;
        onReceived?.(result.length, expected);
        yield chunk;
      }
    };
    // Only a reply with a 2xx status goes into the file. A 404 leaves the file untouched, and its
    // body is returned as text at the end of this method.
    if (typeof answer === 'object' && result.status >= 200 && result.status < 300) {
      await this.save(counted(reply.body), answer.file, answer.append === true);
      return result;
    }
    if (answer === 'stream') {
      for await (const chunk of counted(reply.body)) onChunk?.(chunk);
      return result;
    }
    const chunks: Buffer[] = [];
    for await (const chunk of counted(reply.body)) chunks.push(chunk);
    const bytes = Buffer.concat(chunks);
    // The copy of result has to be made after the loop, when its length is complete.
    return answer === 'bytes' ? { ...result, bytes } : { ...result, text: bytes.toString('utf8') };
  }

  private async save(content: AsyncIterable<Buffer>, path: string, append: boolean): Promise<void> {
    const place = this.data.resolve(path);
    await mkdir(dirname(place), { recursive: true });
    // Appending writes straight into the file, so what arrived before a break stays there.
    if (append) return pipeline(content, createWriteStream(place, { flags: 'a' }));
    // The new content grows in the same directory, where a rename can put it in place in one step.
    // Until then the former file stays whole, and the random ending keeps two downloads to one
    // place apart.
    const beside = `${place}.${randomBytes(4).toString('hex')}.part`;
    try {
      await pipeline(content, createWriteStream(beside));
      await rename(beside, place);
    } catch (error) {
      await rm(beside, { force: true });
      throw error;
    }
  }
}

function* pieces(bytes: Uint8Array, size: number): Iterable<Uint8Array> {
  for (let start = 0; start < bytes.byteLength; start += size) yield bytes.subarray(start, start + size);
}

/**
 * An Error gives its message, other reasons become text, and null or undefined becomes
 * "cancelled".
 */
const messageOf = (reason: unknown) => (reason instanceof Error ? reason.message : String(reason ?? 'cancelled'));

const kinds: Record<string, FailureKind> = {
  UND_ERR_CONNECT_TIMEOUT: 'connect_timeout',
  UND_ERR_HEADERS_TIMEOUT: 'receive_timeout',
  UND_ERR_BODY_TIMEOUT: 'receive_timeout',
  UND_ERR_SOCKET: 'connection',
  UND_ERR_RES_CONTENT_LENGTH_MISMATCH: 'connection',
  ETIMEDOUT: 'connect_timeout',
  ECONNREFUSED: 'connection',
  ECONNRESET: 'connection',
  EPIPE: 'connection',
  EHOSTUNREACH: 'connection',
  ENETUNREACH: 'connection',
  ENOTFOUND: 'connection',
  EAI_AGAIN: 'connection',
};

/**
 * The error's own code goes before that of its cause, so a wrapper without a known code is opened
 * until one fits. DEPTH_ZERO_SELF_SIGNED_CERT, for example, matches the pattern and becomes
 * bad_certificate; codes that begin with HPE_ come from the HTTP parser.
 */
function classify(error: unknown): PlatformFailure {
  if (error instanceof PlatformFailure) return error;
  const { code = '', message, cause } = error as { code?: string; message: string; cause?: unknown };
  if (code in kinds) return new PlatformFailure(kinds[code]!, message);
  if (/CERT|SELF_SIGNED|UNABLE_TO_(GET|VERIFY)|ALTNAME/.test(code))
    return new PlatformFailure('bad_certificate', message);
  if (code.startsWith('HPE_')) return new PlatformFailure('bad_response', message);
  if (cause) return classify(cause);
  return PlatformFailure.of(error);
}
