import { type BirpcReturn, createBirpc } from 'birpc';
import { type FailureKind, PlatformFailure } from '../contract/failure';
import type { Host } from '../contract/host';
import { deserialize, type HostEnd, type PageEnd, serialize } from './protocol';

type Callbacks = Record<string, (...args: never[]) => void>;
type Rpc = BirpcReturn<HostEnd, PageEnd>;

const giveUpAfter = 15_000;

/** The page's end of the link: keeps one socket to the host and makes it again when it breaks. */
export class PageLink {
  private rpc: Rpc | undefined;
  private waiting: { resolve: (rpc: Rpc) => void; reject: (error: unknown) => void }[] = [];
  private readonly running = new Map<number, { callbacks: Callbacks; fail: (error: unknown) => void }>();
  private calls = 0;
  private attempts = 0;
  private closed = false;

  constructor(private readonly address: string) {
    this.connect();
  }

  readonly host = new Proxy({} as Host, {
    get: (_, module: string) => this.module(module),
  });

  private readonly modules = new Map<string, object>();

  private module(name: string): object {
    let module = this.modules.get(name);
    if (!module) {
      const methods = new Map<string, (...args: unknown[]) => Promise<unknown>>();
      module = new Proxy(
        {},
        {
          get: (_, method: string) => {
            if (!methods.has(method)) methods.set(method, (...args) => this.call(name, method, args));
            return methods.get(method);
          },
        },
      );
      this.modules.set(name, module);
    }
    return module;
  }

  close(): void {
    this.closed = true;
    this.drop(new PlatformFailure('link', 'The link was closed'));
  }

  private connect(): void {
    if (this.closed) return;
    const socket = new WebSocket(this.address);
    socket.binaryType = 'arraybuffer';
    socket.onopen = () => {
      this.attempts = 0;
      const rpc = createBirpc<HostEnd, PageEnd>(
        { callback: (id, name, args) => this.running.get(id)?.callbacks[name]?.(...(args as never[])) },
        {
          post: (data) => socket.send(data),
          on: (listener) => {
            socket.onmessage = (event) => listener(event.data);
          },
          serialize,
          deserialize,
          timeout: -1,
          eventNames: ['cancel'],
        },
      );
      this.rpc = rpc;
      for (const { resolve } of this.waiting.splice(0)) resolve(rpc);
    };
    socket.onclose = () => {
      this.drop(new PlatformFailure('link', 'The host went away'));
      setTimeout(() => this.connect(), Math.min(100 * 2 ** this.attempts++, 1000));
    };
  }

  private drop(error: PlatformFailure): void {
    this.rpc = undefined;
    for (const { fail } of [...this.running.values()]) fail(error);
  }

  private ready(): Promise<Rpc> {
    if (this.rpc) return Promise.resolve(this.rpc);
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.waiting = this.waiting.filter((one) => one !== entry);
        reject(new PlatformFailure('link', 'The host does not answer'));
      }, giveUpAfter);
      const entry = {
        resolve: (rpc: Rpc) => {
          clearTimeout(timer);
          resolve(rpc);
        },
        reject,
      };
      this.waiting.push(entry);
    });
  }

  /** The last argument may hold callbacks and an abort signal: they stay here, their names travel. */
  private async call(module: string, method: string, args: unknown[]): Promise<unknown> {
    const last = args.at(-1);
    const callbacks: Callbacks = {};
    let signal: AbortSignal | undefined;
    if (last && typeof last === 'object' && Object.getPrototypeOf(last) === Object.prototype) {
      const plain: Record<string, unknown> = {};
      for (const [key, value] of Object.entries(last)) {
        if (typeof value === 'function') callbacks[key] = value as Callbacks[string];
        else if (value instanceof AbortSignal) signal = value;
        else plain[key] = value;
      }
      args = [...args.slice(0, -1), plain];
    }
    if (signal?.aborted) throw cancelled(signal);
    const rpc = await this.ready();
    if (signal?.aborted) throw cancelled(signal);

    const id = ++this.calls;
    return new Promise((resolve, reject) => {
      const onAbort = () => {
        rpc.cancel(id, String(signal?.reason ?? ''));
        end(() => reject(cancelled(signal!)));
      };
      const end = (settle: () => void) => {
        if (!this.running.delete(id)) return;
        signal?.removeEventListener('abort', onAbort);
        settle();
      };
      this.running.set(id, { callbacks, fail: (error) => end(() => reject(error)) });
      signal?.addEventListener('abort', onAbort);
      rpc.call(id, module, method, args, Object.keys(callbacks)).then(
        (outcome) =>
          end(() => {
            if ('failure' in outcome) {
              const { kind, message, status } = outcome.failure as {
                kind: FailureKind;
                message: string;
                status?: number;
              };
              reject(new PlatformFailure(kind, message, status));
            } else resolve(outcome.value);
          }),
        (error) => end(() => reject(PlatformFailure.of(error))),
      );
    });
  }
}

const cancelled = (signal: AbortSignal) =>
  new PlatformFailure(
    'cancelled',
    signal.reason instanceof Error ? signal.reason.message : String(signal.reason ?? 'cancelled'),
  );
