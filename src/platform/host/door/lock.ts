import { timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

/** Who may come in: only the page that this very host served, in the browser that was given its token. */
export class Lock {
  private readonly cookieName: string;
  private readonly origin: string;
  constructor(
    private readonly authority: string,
    private readonly tokens: string[],
  ) {
    this.origin = `http://${authority}`;
    // Cookies do not know ports, so each client on this computer needs a name of its own.
    this.cookieName = `lumacast_${authority.split(':')[1]}`;
  }

  /** Hands the token to the browser; scripts cannot read it and other sites cannot send it. */
  get cookie(): string {
    return `${this.cookieName}=${this.tokens[0]}; Path=/; HttpOnly; SameSite=Strict`;
  }

  get address(): string {
    return `${this.origin}/open/${this.tokens[0]}`;
  }

  /** The first visit of a browser, by the address of the start command. */
  opens(request: IncomingMessage, path: string): boolean {
    if (request.headers.host !== this.authority || !path.startsWith('/open/')) return false;
    return this.knows(path.slice('/open/'.length));
  }

  /**
   * A tab that something else has led here, without the cookie that its browser may have. Asked again by a page of
   * this host it counts as its own, so nobody is asked twice.
   */
  mayKnow({ method, headers }: IncomingMessage): boolean {
    const { host, 'sec-fetch-site': site, 'sec-fetch-dest': target } = headers;
    return host === this.authority && method === 'GET' && target === 'document' && site === 'cross-site';
  }

  /**
   * A page of another port is "same-site" and its requests carry the cookie, so the origin must match too;
   * `host` keeps out names that were made to lead here.
   */
  admits({ headers }: IncomingMessage): boolean {
    const { host, origin, 'sec-fetch-site': site } = headers;
    if (host !== this.authority) return false;
    if (origin !== undefined && origin !== this.origin) return false;
    if (site !== undefined && site !== 'same-origin' && site !== 'none') return false;
    // Pages of other ports can set cookies of this name too; theirs open nothing and close nothing.
    const start = `${this.cookieName}=`;
    const carried = headers.cookie?.split(/; */).filter((one) => one.startsWith(start)) ?? [];
    return carried.some((one) => this.knows(one.slice(start.length)));
  }

  /** A browser always names the origin of a socket; whoever leaves it out is not the page. */
  admitsSocket(request: IncomingMessage): boolean {
    return request.headers.origin === this.origin && this.admits(request);
  }

  private knows(token: string): boolean {
    return this.tokens.some((one) => same(token, one));
  }
}

function same(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}
