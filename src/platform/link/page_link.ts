import { type BirpcReturn, createBirpc } from 'birpc';
import { PlatformFailure } from '../contract/failure';
import type { Host } from '../contract/host';
import { deserialize, type HostEnd, type PageEnd, serialize, takenAway } from './protocol';

type Callback = (...args: unknown[]) => unknown;
type Rpc = BirpcReturn<HostEnd, PageEnd>;

interface Running {
  callbacks: Record<string, Callback>;
  /** Ends the call because the link did. */
  lose(reason: string): void;
}

const giveUpAfter = 15_000;
const beatEvery = 5_000;

/**
 * What the phone remembers is the same when it is asked or told twice, and missions are known by their ids: a new host
 * can go on with them.
 */
const canRepeat = (module: string, method: string): boolean =>
  ['preferences', 'secureStore', 'missions'].includes(module) || method === 'information';

/** The page's end of the link: keeps one socket to the host and makes it again when it breaks. */
export class PageLink {
  /** The host's modules as the client sees them. */
  readonly host = members((module) =>
    members(
      (method) =>
        (...args: unknown[]) =>
          this.call(module, method, args),
    ),
  ) as unknown as Host;

  private socket: WebSocket | undefined;
  private rpc: Rpc | undefined;
  private waiting = new Set<{ resolve(rpc: Rpc): void; reject(error: unknown): void }>();
  private readonly running = new Map<number, Running>();
  private calls = 0;
  private attempts = 0;
  private unanswered = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private readonly heart = setInterval(() => this.beat(), beatEvery);

  constructor(
    private readonly address: string,
    /** Another page has taken the phone: the link is closed for good. */
    private readonly onTaken = () => {},
  ) {
    this.connect();
  }

  close(): void {
    clearInterval(this.heart);
    clearTimeout(this.retry);
    this.leave('The link was closed');
    for (const { reject } of this.waiting) reject(new PlatformFailure('link', 'The link was closed'));
  }

  private connect(): void {
    const socket = new WebSocket(this.address);
    this.socket = socket;
    socket.binaryType = 'arraybuffer';
    socket.onopen = () => {
      this.attempts = 0;
      this.unanswered = 0;
      const rpc = createBirpc<HostEnd, PageEnd>(
        {
          callback: async (id, name, args) => {
            await this.running.get(id)?.callbacks[name]?.(...args);
          },
        },
        {
          post: (data) => socket.send(data),
          on: (listener) => {
            socket.onmessage = (event) => {
              this.unanswered = 0;
              listener(event.data);
            };
          },
          serialize,
          deserialize,
          timeout: -1,
          eventNames: ['cancel'],
        },
      );
      this.rpc = rpc;
      for (const { resolve } of this.waiting) resolve(rpc);
    };
    socket.onclose = ({ code }) => {
      if (code !== takenAway) return this.lose('The host went away');
      this.close();
      this.onTaken();
    };
  }

  /** Fails what runs and begins again, a little later each time. */
  private lose(reason: string): void {
    this.leave(reason);
    this.retry = setTimeout(() => this.connect(), Math.min(100 * 2 ** this.attempts++, 1000));
  }

  private leave(reason: string): void {
    this.rpc = undefined;
    if (this.socket) {
      this.socket.onopen = this.socket.onclose = this.socket.onmessage = null;
      this.socket.close();
    }
    for (const { lose } of [...this.running.values()]) lose(reason);
  }

  /**
   * A host that stands still keeps its socket open, so running calls ask whether it lives. Beats are counted
   * rather than timed, since a hidden page's timers come late.
   */
  private beat(): void {
    if (!this.rpc || this.running.size === 0) this.unanswered = 0;
    else if (this.unanswered++ >= 3) this.lose('The host does not answer');
    else this.rpc.ping().catch(() => {});
  }

  private ready(signal: AbortSignal | undefined): Promise<Rpc> {
    if (this.rpc) return Promise.resolve(this.rpc);
    return new Promise((resolve, reject) => {
      const settle = (act: () => void) => {
        clearTimeout(timer);
        signal?.removeEventListener('abort', abort);
        this.waiting.delete(entry);
        act();
      };
      const entry = {
        resolve: (rpc: Rpc) => settle(() => resolve(rpc)),
        reject: (error: unknown) => settle(() => reject(error)),
      };
      const abort = () => entry.reject(cancelled(signal!));
      const timer = setTimeout(
        () => entry.reject(new PlatformFailure('link', 'The host does not answer')),
        giveUpAfter,
      );
      signal?.addEventListener('abort', abort);
      this.waiting.add(entry);
    });
  }

  private async call(module: string, method: string, args: unknown[], isRepeated = false): Promise<unknown> {
    const { plain, callbacks, signal } = takeApart(args);
    if (signal?.aborted) throw cancelled(signal);
    const rpc = await this.ready(signal);

    const id = ++this.calls;
    return new Promise((resolve, reject) => {
      const end = (settle: () => void) => {
        if (!this.running.delete(id)) return;
        signal?.removeEventListener('abort', abort);
        settle();
      };
      const fail = (error: unknown) => end(() => reject(PlatformFailure.of(error)));
      const abort = () => {
        rpc.cancel(id, reasonOf(signal!)).catch(() => {});
        fail(cancelled(signal!));
      };
      const lose = (reason: string) => {
        if (canRepeat(module, method) && !isRepeated) end(() => resolve(this.call(module, method, args, true)));
        else fail(new PlatformFailure('link', `${module}.${method}: ${reason}`));
      };
      this.running.set(id, { callbacks, lose });
      signal?.addEventListener('abort', abort);
      const names = signal || Object.keys(callbacks).length > 0 ? Object.keys(callbacks) : null;
      rpc.call(id, module, method, plain, names).then((value) => end(() => resolve(value)), fail);
    });
  }
}

/** An object whose members are made when they are first read; `await` must not take it for a promise. */
function members<T>(make: (name: string) => T): Record<string, T> {
  const made = new Map<string, T>();
  return new Proxy({} as Record<string, T>, {
    get(_, name) {
      if (typeof name !== 'string' || name === 'then') return undefined;
      if (!made.has(name)) made.set(name, make(name));
      return made.get(name);
    },
  });
}

/** The last argument may hold functions and a signal: they stay here, their names travel. */
function takeApart(args: unknown[]) {
  const last = args.at(-1);
  const callbacks: Record<string, Callback> = {};
  let signal: AbortSignal | undefined;
  if (typeof last !== 'object' || last === null || Object.getPrototypeOf(last) !== Object.prototype)
    return { plain: args, callbacks, signal };
  const rest: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(last)) {
    if (typeof value === 'function') callbacks[key] = value as Callback;
    else if (value instanceof AbortSignal) signal = value;
    else rest[key] = value;
  }
  return { plain: [...args.slice(0, -1), rest], callbacks, signal };
}

const reasonOf = ({ reason }: AbortSignal) => (reason instanceof Error ? reason.message : String(reason ?? ''));
const cancelled = (signal: AbortSignal) => new PlatformFailure('cancelled', reasonOf(signal));
