/*
 * Looks up playlist paths ahead of time, a limited number at once, and hands them out when a video
 * is about to play. Hashes wait in a queue; `work` moves them into `loading` while the policy, the
 * budget and a visible scope allow it, and `resolve` records the path. `getPath` takes a kept path
 * first, then a load under way, then resolves by itself. Nothing is queued before `start`.
 */
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { NetworkQualityService } from '../../services/device/network_quality_service';
import { loadHls } from '../engine/feed';
import { VideoUrlService } from '../video_url_service';
import { VideoPreloadPolicy } from './video_preload_policy';

const longestWait = 3_000;
const mostKept = 500;

const log = (text: string) => appLog(`[SmartPreload] ${text}`);

/** Has the playlists of the videos that come next at hand. */
export class SmartVideoPreloadService {
  static readonly instance = new SmartVideoPreloadService();

  /**
   * Ordered by when a path was last resolved, not last used; the first entry is the next to be
   * dropped.
   */
  private readonly paths = new Map<string, string>();
  private readonly loading = new Map<string, Promise<string>>();
  private readonly scopes = new Set<string>();
  private queue: string[] = [];
  private isRunning = false;

  start(): void {
    if (this.isRunning) return;
    this.isRunning = true;
    NetworkQualityService.instance.addQualityListener(() => this.work());
    this.work();
    log('服务已启动');
  }

  /**
   * Going to the background empties the queue, and coming back does not refill it: hashes have to
   * be added again.
   */
  setAppForeground(foreground: boolean): void {
    if (foreground) return;
    this.cancel();
    log('App 进入后台，已暂停队列');
  }

  /** Preloading runs while at least one scope, such as a feed, is seen. */
  setScopeVisible(scope: string, visible: boolean): void {
    if (visible) this.scopes.add(scope);
    else this.scopes.delete(scope);
    // Clearing `loading` stops no request: a path that still arrives is kept. The queue stays and
    // goes on when a scope returns.
    if (this.scopes.size === 0) this.loading.clear();
    else this.work();
  }

  addPreload(hash: string): void {
    const isNew = hash !== '' && !this.has(hash) && !this.loading.has(hash) && !this.queue.includes(hash);
    if (this.isRunning && VideoPreloadPolicy.allowsPlaylists && isNew) {
      this.queue.push(hash);
      this.work();
    } else log(`暂不预加载: ${hash}`);
  }

  /** Whether the playlist was there before somebody asked for it. */
  has(hash: string): boolean {
    return this.paths.has(hash);
  }

  /** The path of the video's playlist; empty when there is none to be had. */
  async getPath(hash: string): Promise<string> {
    // Whoever asks for a playlist is about to play it.
    loadHls().catch(() => {});
    const kept = this.paths.get(hash);
    // The phone may have been cleaned up in between.
    if (kept && (await host.files.stat(kept).catch(() => null))) return kept;
    const loading = this.loading.get(hash);
    if (loading) {
      // A failed load and the three seconds running out both yield an empty path, and both lead on
      // to `resolve`.
      const path = await Promise.race([loading, new Promise<string>((end) => setTimeout(end, longestWait, ''))]);
      if (path) return path;
    }
    // Taken out of the queue so that `work` does not load it a second time.
    this.queue = this.queue.filter((one) => one !== hash);
    return this.resolve(hash);
  }

  getStatus(): { queueSize: number; cacheSize: number; loadingCount: number; maxConcurrent: number } {
    return {
      queueSize: this.queue.length,
      cacheSize: this.paths.size,
      loadingCount: this.loading.size,
      maxConcurrent: VideoPreloadPolicy.budget.playlists,
    };
  }

  private cancel(): void {
    this.queue = [];
    this.loading.clear();
  }

  /**
   * Fills the free places and is called again after each load. With a budget of 4 and five hashes
   * queued, four start and the fifth follows when one of them ends.
   */
  private work(): void {
    if (!this.isRunning || this.scopes.size === 0 || !VideoPreloadPolicy.allowsPlaylists) return;
    while (this.loading.size < VideoPreloadPolicy.budget.playlists) {
      const hash = this.queue.shift();
      if (hash === undefined) return;
      const load = this.resolve(hash);
      this.loading.set(hash, load);
      void load.then(() => {
        // After `loading` was cleared, the same hash may have been started again; an old load must
        // not remove the entry of the new one.
        if (this.loading.get(hash) !== load) return;
        this.loading.delete(hash);
        this.work();
      });
    }
  }

  /**
   * Turns a failure into an empty path and so does not reject, which `work` relies on: it attaches
   * no catch.
   */
  private async resolve(hash: string): Promise<string> {
    const path = await VideoUrlService.getVideoM3u8Url(hash).catch((error: unknown) => {
      log(`播放列表不可用: ${hash} ${error}`);
      return '';
    });
    if (path === '') return '';
    // Setting a key that exists would leave it at its old place in the Map; deleting it first
    // moves it to the end, away from the eviction below.
    this.paths.delete(hash);
    this.paths.set(hash, path);
    if (this.paths.size > mostKept) this.paths.delete(this.paths.keys().next().value!);
    return path;
  }
}
