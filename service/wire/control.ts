import type { IncomingMessage, ServerResponse } from 'node:http';
import type { World } from '../world/world';
import { header, isRecord, readBody } from './body';
import { changes } from './control_changes';
import { Line } from './line';

/** Makes one path go wrong, or all that begin alike when it ends in "*". Without `times` it stays until removed. */
export interface Rule {
  path: string;
  code?: number;
  error?: unknown;
  data?: unknown;
  status?: number;
  /** Milliseconds before the service looks at the request; it does at once when its rules are taken away. */
  delay?: number;
  /** Milliseconds between the finished answer and its first byte: it tells how things stood then. */
  hold?: number;
  cut?: boolean;
  withoutResponseId?: boolean;
  damaged?: boolean;
  /** Longer texts and lists, and larger sums, than the built-in content has. */
  stretch?: boolean;
  times?: number;
}

/** A rule for one request. */
export interface TakenRule extends Rule {
  /** Ends with the delay. */
  late?: Promise<void>;
}

export interface SeenRequest {
  path: string;
  method: string;
  query: string;
  time: number;
  headers: IncomingMessage['headers'];
  params?: unknown;
  device?: unknown;
}

const SEEN_LIMIT = 5000;

const kinds: Record<keyof Rule, string> = {
  path: 'string',
  code: 'number',
  error: 'any',
  data: 'any',
  status: 'number',
  delay: 'number',
  hold: 'number',
  cut: 'boolean',
  withoutResponseId: 'boolean',
  damaged: 'boolean',
  stretch: 'boolean',
  times: 'number',
};

function parseRule(value: unknown): Rule {
  if (!isRecord(value)) throw new Error('a rule is an object');
  if (typeof value.path !== 'string' || !value.path.startsWith('/')) throw new Error('"path" must start with "/"');
  for (const [key, given] of Object.entries(value)) {
    const kind = kinds[key as keyof Rule];
    if (!kind) throw new Error(`unknown key "${key}"`);
    if (kind !== 'any' && typeof given !== kind) throw new Error(`"${key}" must be a ${kind}`);
  }
  if (typeof value.status === 'number' && !(value.status >= 200 && value.status <= 599)) {
    throw new Error('"status" must lie between 200 and 599');
  }
  return { ...value } as unknown as Rule;
}

/** The door through which tests make the world go wrong and see what arrived. */
export class Control {
  private rules: Rule[] = [];
  private seen: SeenRequest[] = [];
  /** Ends the delay of each request that waits. */
  private waiting: { path: string; end: () => void }[] = [];
  readonly line = new Line();

  constructor(
    private readonly world: () => World,
    private readonly resetWorld: () => void,
  ) {}

  /** The rule for this request, newest first; counts it as used. */
  take(path: string): TakenRule | undefined {
    if (this.rules.length === 0) return undefined;
    const rule = this.rules.findLast(({ path: wanted }) =>
      wanted.endsWith('*') ? path.startsWith(wanted.slice(0, -1)) : path === wanted,
    );
    if (rule?.times !== undefined) {
      rule.times -= 1;
      if (rule.times <= 0) this.rules = this.rules.filter((each) => each !== rule);
    }
    return rule?.delay ? { ...rule, late: this.wait(rule.path, rule.delay) } : rule;
  }

  private wait(path: string, delay: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => one.end(), delay);
      const one = {
        path,
        end: () => {
          clearTimeout(timer);
          this.waiting = this.waiting.filter((each) => each !== one);
          resolve();
        },
      };
      this.waiting.push(one);
    });
  }

  /** Also lets go what waits because of them. */
  private clear(path: string | null): void {
    this.rules = path ? this.rules.filter((rule) => rule.path !== path) : [];
    for (const one of this.waiting) if (!path || one.path === path) one.end();
  }

  note(request: IncomingMessage, path: string, query: string): SeenRequest {
    const seen = { path, query, method: request.method ?? '', time: Date.now(), headers: request.headers };
    this.seen.push(seen);
    if (this.seen.length > SEEN_LIMIT * 2) this.seen = this.seen.slice(-SEEN_LIMIT);
    return seen;
  }

  async answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    const reply = (status: number, value: unknown) => {
      response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(value));
    };
    // A web page in the same browser must not be able to steer the service: browsers name the page's origin.
    // What the client embeds comes by way of its host, which says so.
    const isFromPage = header(request, 'origin') !== '' || header(request, 'via') !== '';
    if (isFromPage || !isLoopback(request)) return reply(403, { error: 'not from here' });

    const action = `${request.method} ${url.pathname}`;
    if (action === 'POST /_control/rules') {
      try {
        const given: unknown = JSON.parse((await readBody(request, 1 << 20)).toString());
        const rules = (Array.isArray(given) ? given : [given]).map(parseRule);
        this.rules.push(...rules);
        return reply(200, { rules: this.rules });
      } catch (error) {
        return reply(400, { error: error instanceof Error ? error.message : String(error) });
      }
    }
    if (action === 'DELETE /_control/rules') {
      const path = url.searchParams.get('path');
      this.clear(path);
      if (!path) this.line.setSpeed(0);
      return reply(200, { rules: this.rules });
    }
    if (action === 'POST /_control/line') {
      const { kilobits } = JSON.parse((await readBody(request, 1 << 10)).toString());
      if (!(kilobits >= 0)) return reply(400, { error: '"kilobits" must be a number of 0 or more' });
      this.line.setSpeed(kilobits);
      return reply(200, { kilobits });
    }
    if (action === 'GET /_control/requests') {
      const path = url.searchParams.get('path');
      return reply(200, { requests: path ? this.seen.filter((each) => each.path === path) : this.seen });
    }
    if (action === 'DELETE /_control/requests') {
      this.seen = [];
      return reply(200, { requests: [] });
    }
    if (action === 'POST /_control/reset') {
      this.resetWorld();
      return reply(200, { reset: true });
    }
    const change = changes[action];
    if (change) {
      try {
        const content: unknown = JSON.parse((await readBody(request, 1 << 20)).toString());
        return reply(200, await change(this.world(), content));
      } catch (error) {
        return reply(400, { error: error instanceof Error ? error.message : String(error) });
      }
    }
    return reply(404, { error: 'no such action' });
  }
}

function isLoopback(request: IncomingMessage): boolean {
  const from = request.socket.remoteAddress ?? '';
  const host = header(request, 'host').replace(/:\d+$/, '');
  return /^(::ffff:)?127\.|^::1$/.test(from) && ['127.0.0.1', 'localhost', '[::1]'].includes(host);
}
