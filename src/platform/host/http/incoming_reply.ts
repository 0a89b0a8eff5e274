import type { IncomingHttpHeaders } from 'node:http';
import { Readable } from 'node:stream';
import type { Dispatcher } from 'undici';

export interface Incoming {
  status: number;
  headers: Record<string, string>;
  /** Whole, or as it comes. */
  body: Buffer | Readable;
}

interface Listening {
  onStart?: () => void;
  onHead: (status: number, headers: Record<string, string>) => void;
  onChunk: (chunk: Buffer) => void;
  /** True for a reply whose body is taken as it comes, no faster than it is read. */
  isStreamed: (status: number) => boolean;
}

const flat = (headers: IncomingHttpHeaders) =>
  Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name, Array.isArray(value) ? value.join(', ') : (value ?? '')]),
  );

/** Hears one reply. Most are small and wanted whole: they are gathered here, since a stream costs more than they do. */
export class IncomingReply implements Dispatcher.DispatchHandler {
  readonly reply: Promise<Incoming>;
  private resolve!: (reply: Incoming) => void;
  private reject!: (error: Error) => void;
  private head: Omit<Incoming, 'body'> | undefined;
  private readonly chunks: Buffer[] = [];
  private stream: Readable | undefined;
  private controller: Dispatcher.DispatchController | undefined;
  private reason: Error | undefined;

  constructor(private readonly listening: Listening) {
    this.reply = new Promise((resolve, reject) => {
      this.resolve = resolve;
      this.reject = reject;
    });
    // It may be given up before anybody waits for it.
    this.reply.catch(() => {});
  }

  /** Ends it at once, also while it still waits for a connection. */
  abort(reason: Error): void {
    this.reason ??= reason;
    this.controller?.abort(reason);
    this.fail(reason);
  }

  onRequestStart(controller: Dispatcher.DispatchController): void {
    this.controller = controller;
    if (this.reason) controller.abort(this.reason);
    else this.listening.onStart?.();
  }

  onResponseStart(controller: Dispatcher.DispatchController, status: number, given: IncomingHttpHeaders): void {
    if (status < 200) return;
    const headers = flat(given);
    this.head = { status, headers };
    this.listening.onHead(status, headers);
    if (!this.listening.isStreamed(status)) return;
    this.stream = new Readable({
      read: () => controller.resume(),
      destroy: (error, done) => {
        controller.abort(error ?? new Error('Nobody reads this reply any more'));
        done(error);
      },
    });
    // It may break before somebody reads it; whoever does is told then.
    this.stream.on('error', () => {});
    this.resolve({ ...this.head, body: this.stream });
  }

  onResponseData(controller: Dispatcher.DispatchController, chunk: Buffer): void {
    this.listening.onChunk(chunk);
    if (!this.stream) this.chunks.push(chunk);
    else if (!this.stream.push(chunk)) controller.pause();
  }

  onResponseEnd(): void {
    if (this.stream) this.stream.push(null);
    else this.resolve({ ...this.head!, body: this.chunks.length === 1 ? this.chunks[0]! : Buffer.concat(this.chunks) });
  }

  onResponseError(_: Dispatcher.DispatchController, error: Error): void {
    this.fail(error);
  }

  private fail(error: Error): void {
    this.stream?.destroy(error);
    this.reject(error);
  }
}
