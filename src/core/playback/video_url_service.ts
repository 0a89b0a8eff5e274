import { CDNService } from '@/core/services/cdn_service';
import { appLog } from '@/core/utils/log_service';
import { PlatformFailure } from '@/platform/contract/failure';
import { savedPlaylist } from '@/platform/contract/streams';
import { host } from '@/platform/host';

const running = new Map<string, Promise<string>>();
/** The service has said that it has no such video. */
const gone = new Set<string>();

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
    const hash = savedPlaylist.hashOf(path);
    if (hash) await this.getVideoM3u8Url(hash);
  },
};

async function resolve(hash: string): Promise<string> {
  try {
    const path = await fetchPlaylist(hash, whenSilent()).catch((error: unknown) => {
      if (PlatformFailure.of(error).kind !== 'cancelled') throw error;
      return fetchPlaylist(hash);
    });
    gone.delete(hash);
    return path;
  } catch (error) {
    const { message, status } = PlatformFailure.of(error);
    if (status === 404) gone.add(hash);
    appLog(`[VideoUrl] 获取播放列表失败: ${hash} ${message}`);
    return '';
  }
}

async function fetchPlaylist(hash: string, signal?: AbortSignal): Promise<string> {
  const { path, gone } = await host.streams.fetch(hash, CDNService.contentServers(), { signal });
  for (const server of gone) CDNService.markUnavailable(server);
  // The next film asks elsewhere at once.
  if (gone.length > 0) void CDNService.ensureAvailable();
  return path;
}

/** Aborted once the check that goes out beside a request has found another host in this one's place. */
function whenSilent(): AbortSignal {
  const silent = new AbortController();
  const server = CDNService.getActive('m3_server');
  void CDNService.ensureAvailable().then(() => {
    if (CDNService.getActive('m3_server') !== server) silent.abort();
  });
  return silent.signal;
}
