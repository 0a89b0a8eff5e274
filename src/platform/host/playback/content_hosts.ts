import { PlatformFailure } from '../../contract/failure';
import type { HttpClient, HttpOptions } from '../../contract/http';

const connectWithin = 4_000;
/** Milliseconds without a byte after which another host is asked as well. */
const silentFor = 3_000;
/** A host that failed is asked last for so long. */
const avoidedFor = 60_000;

type Attempt<Answer> = (host: string, options: HttpOptions) => Promise<Answer>;

/** The hosts that give the same films, and which of them were not well lately. */
export class ContentHosts {
  private readonly failed = new Map<string, number>();

  constructor(private readonly http: HttpClient) {}

  /**
   * Takes what comes first. The next host is asked once those before it have failed or fallen silent; one that is only
   * late may still be the first.
   */
  async ask<Answer>(hosts: readonly string[], attempt: Attempt<Answer>, signal?: AbortSignal): Promise<Answer> {
    const isAvoided = (host: string) => Date.now() - (this.failed.get(host) ?? 0) < avoidedFor;
    const over = new AbortController();
    const until = signal ? AbortSignal.any([signal, over.signal]) : over.signal;
    const answers: Promise<Answer>[] = [];
    let failure: unknown = new PlatformFailure('other', 'Nobody is known to give films');
    const begin = (host: string): Promise<void> => {
      let heard = performance.now();
      const options = {
        signal: until,
        onReceived() {
          heard = performance.now();
        },
      };
      const answer = attempt(host, options).catch((error: unknown) => {
        failure = error;
        // Without this one file it may be well.
        if (!until.aborted && !isMissing(error)) this.failed.set(host, Date.now());
        throw error;
      });
      answers.push(answer);
      return new Promise((resolve) => {
        const look = setInterval(() => {
          if (performance.now() - heard < silentFor) return;
          clearInterval(look);
          this.failed.set(host, Date.now());
          resolve();
        }, silentFor / 10);
        until.addEventListener('abort', () => clearInterval(look), { once: true });
      });
    };
    try {
      for (const host of hosts.toSorted((a, b) => Number(isAvoided(a)) - Number(isAvoided(b)))) {
        const silence = begin(host);
        const found = await Promise.race([Promise.any(answers).catch(() => undefined), silence]);
        if (found) return found;
        if (until.aborted) break;
      }
      return await Promise.any(answers);
    } catch {
      throw failure;
    } finally {
      over.abort();
    }
  }

  /** `receive` are the milliseconds without a byte after which nothing more is expected. */
  async fetch(url: string, receive: number, options: HttpOptions): Promise<Uint8Array> {
    const timeouts = { connect: connectWithin, receive };
    const { status, bytes } = await this.http.request({ url, answer: 'bytes', timeouts }, options);
    if (status === 200 && bytes) return bytes;
    throw new PlatformFailure('bad_response', `A content host answered ${status}`, status);
  }

  /** Whether one of these files is there, without fetching it. */
  async haveAny(urls: readonly string[], signal?: AbortSignal): Promise<boolean> {
    const timeouts = { connect: connectWithin, receive: silentFor };
    const ask = async (url: string) => {
      const { status } = await this.http.request({ method: 'HEAD', url, timeouts }, { signal });
      if (status !== 200) throw new Error();
      return true;
    };
    return Promise.any(urls.map(ask)).catch(() => false);
  }
}

const isMissing = (error: unknown): boolean => {
  const { status = 0 } = PlatformFailure.of(error);
  return status >= 400 && status < 500;
};
