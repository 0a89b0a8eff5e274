import { AESByteUtils } from '@/core/foundation/aes_byte_utils';
import { CDNService } from '@/core/services/cdn_service';
import { appLog } from '@/core/utils/log_service';
import { decodeObject } from '@/domain/parse';
import { type FailureKind, PlatformFailure } from '@/platform/contract/failure';
import { withContentHosts } from '@/platform/contract/streams';
import { host } from '@/platform/host';

const running = new Map<string, Promise<string>>();
/** The service has said that it has no such video. */
const gone = new Set<string>();
const unreachable: readonly FailureKind[] = ['connection', 'connect_timeout'];

/** Turns the hash of a video into a playlist that can be played. */
export const VideoUrlService = {
  /** The path of the saved playlist; empty when there is none to be had. Calls for one hash share their answer. */
  getVideoM3u8Url(hash: string): Promise<string> {
    const name = hash.trim();
    if (name === '') return Promise.resolve('');
    let load = running.get(name);
    if (load) appLog(`复用进行中的m3u8请求: ${name}`);
    else {
      load = resolve(name).finally(() => running.delete(name));
      running.set(name, load);
    }
    return load;
  },

  /** Whether there was no path since there is no such video any more. */
  isGone: (hash: string): boolean => gone.has(hash.trim()),

  /** Fetches a saved playlist anew: it may be damaged, or its hosts may have moved. */
  async refresh(path: string): Promise<void> {
    const hash = /^\/external\/video_(.+)\.m3u8$/.exec(path)?.[1];
    if (hash) await this.getVideoM3u8Url(decodeURIComponent(hash));
  },
};

async function resolve(hash: string): Promise<string> {
  const server = CDNService.getActive('m3_server');
  let playlist: string;
  try {
    playlist = await Promise.race([fetchPlaylist(server, hash), foundSilent(server)]);
  } catch (error) {
    if (!unreachable.includes(PlatformFailure.of(error).kind)) return failed(hash, error);
    CDNService.markUnavailable(server);
    const isAvailable = await CDNService.ensureAvailable();
    const other = CDNService.getActive('m3_server');
    if (!isAvailable || other === server) return failed(hash, error);
    try {
      playlist = await fetchPlaylist(other, hash);
    } catch (again) {
      return failed(hash, again);
    }
  }
  const path = `/external/video_${encodeURIComponent(hash)}.m3u8`;
  await host.streams.keep(path, playlist);
  gone.delete(hash);
  return path;
}

/** Fails once the check that goes out beside a request has found another host in this one's place. */
async function foundSilent(server: string): Promise<never> {
  await CDNService.ensureAvailable();
  if (CDNService.getActive('m3_server') === server) return new Promise(() => {});
  throw new PlatformFailure('connection', `No answer from ${server}`);
}

function failed(hash: string, error: unknown): string {
  const { message, status } = PlatformFailure.of(error);
  if (status === 404) gone.add(hash);
  appLog(`[VideoUrl] 获取播放列表失败: ${hash} ${message}`);
  return '';
}

async function fetchPlaylist(server: string, hash: string): Promise<string> {
  const { status, text } = await host.http.request({
    url: `${server}m3/${encodeURIComponent(hash)}.m3`,
    largest: 8 * 2 ** 20,
    timeouts: { connect: 5_000, receive: 10_000 },
  });
  const encrypted = decodeObject(text)?.s;
  if (status !== 200 || typeof encrypted !== 'string')
    throw new PlatformFailure('bad_response', `No playlist in the answer (${status})`, status);
  const playlist = await AESByteUtils.decryptPublished(encrypted);
  if (!playlist.includes('#EXTM3U')) throw new PlatformFailure('bad_response', 'The answer holds no playlist');
  return withContentHosts(playlist, CDNService.hosts('ts_server'));
}
