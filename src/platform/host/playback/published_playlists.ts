import { createDecipheriv } from 'node:crypto';
import type { CallOptions } from '../../contract/call';
import { type FailureKind, PlatformFailure } from '../../contract/failure';
import type { HttpClient, HttpOptions } from '../../contract/http';
import type { Settings } from '../../contract/settings';
import type { ContentServers } from '../../contract/streams';
import { ContentHosts } from './content_hosts';
import { contentHostsTag } from './playlist';

const largest = 8 * 2 ** 20;
const timeouts = { connect: 5_000, receive: 10_000 };
const unreachable: readonly FailureKind[] = ['connection', 'connect_timeout'];

interface Published {
  /** With the whole addresses of its segments. */
  playlist: string;
  /** Those who were asked before and were not there. */
  gone: string[];
}

/** What the service publishes of its films: one encrypted playlist for each, at every playlist host. */
export class PublishedPlaylists {
  private readonly hosts: ContentHosts;

  constructor(
    private readonly http: HttpClient,
    private readonly settings: Settings,
  ) {
    this.hosts = new ContentHosts(http);
  }

  /** Takes it from the first host that gives it; there is no such film where one says so and no other has it. */
  async fetch(hash: string, servers: ContentServers, { signal }: CallOptions = {}): Promise<Published> {
    const gone: string[] = [];
    let missing: unknown;
    const attempt = (server: string, options: HttpOptions) =>
      this.ask(`${server}m3/${encodeURIComponent(hash)}.m3`, options).catch((error: unknown) => {
        const { kind, status } = PlatformFailure.of(error);
        if (unreachable.includes(kind)) gone.push(server);
        if (status === 404) missing = error;
        throw error;
      });
    try {
      const playlist = await this.hosts.ask(servers.playlists, attempt, signal);
      return { playlist: withContentHosts(playlist, servers.segments), gone };
    } catch (error) {
      throw signal?.aborted ? error : (missing ?? error);
    }
  }

  private async ask(url: string, options: HttpOptions): Promise<string> {
    const { status, text } = await this.http.request({ url, largest, timeouts }, options);
    if (status !== 200 || !text) throw new PlatformFailure('bad_response', `No playlist (${status})`, status);
    const playlist = this.read(text);
    if (!playlist.includes('#EXTM3U')) throw new PlatformFailure('bad_response', 'The answer holds no playlist');
    return playlist;
  }

  private read(answer: string): string {
    const { key, iv } = this.settings.discovery;
    try {
      const cipher = createDecipheriv('aes-256-cbc', Buffer.from(key), Buffer.from(iv));
      return cipher.update(String(JSON.parse(answer).s), 'base64', 'utf8') + cipher.final('utf8');
    } catch (error) {
      throw new PlatformFailure('bad_response', `The answer cannot be read: ${(error as Error).message}`);
    }
  }
}

/** The hosts stand in for each other. */
const withContentHosts = (playlist: string, hosts: readonly string[]): string =>
  `${playlist.replaceAll('/video/', `${hosts[0] ?? ''}video/`).trimEnd()}\n${contentHostsTag}${hosts.join(' ')}\n`;
