import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { SmartVideoPreloadService } from './smart_video_preload_service';
import { VideoPreloadPolicy } from './video_preload_policy';

/** After so many milliseconds nobody is expected to come for a segment any more. */
const expectedFor = 600_000;

const log = (text: string) => appLog(`[SegmentPreload] ${text}`);

/** Has the beginnings of the videos that come next in the phone's cache. */
export class VideoSegmentPreloader {
  static readonly instance = new VideoSegmentPreloader();

  private readonly scopes = new Set<string>();
  private readonly loading = new Map<string, AbortController>();
  /** What waits to be watched, the oldest first. */
  private readonly waiting = new Map<string, { bytes: number; at: number }>();
  private isEnabled = false;

  setEnabled(enabled: boolean): void {
    this.isEnabled = enabled;
    if (enabled) log('服务已启用');
  }

  setScopeVisible(scope: string, visible: boolean): void {
    if (visible) this.scopes.add(scope);
    else this.scopes.delete(scope);
    if (this.scopes.size > 0) return;
    for (const cancel of this.loading.values()) cancel.abort();
  }

  /** Fetches the first segment, unless the network, the device or the budget speak against it. */
  async preloadSegment(hash: string): Promise<void> {
    this.cleanUp();
    if (hash === '' || this.loading.has(hash) || this.has(hash)) return;
    const isAllowed = this.isEnabled && this.scopes.size > 0 && VideoPreloadPolicy.allowsSegments;
    if (!isAllowed || this.loading.size >= VideoPreloadPolicy.budget.segments) {
      log(`暂不预缓存: ${hash}`);
      return;
    }
    const cancel = new AbortController();
    this.loading.set(hash, cancel);
    try {
      const path = await SmartVideoPreloadService.instance.getPath(hash);
      if (path === '' || cancel.signal.aborted) return;
      const bytes = await host.streams.prepare(path, { signal: cancel.signal });
      this.waiting.set(hash, { bytes, at: Date.now() });
    } catch (error) {
      log(`预缓存失败: ${hash} ${error}`);
    } finally {
      this.loading.delete(hash);
    }
  }

  /** Whether the beginning of this video was there before somebody came for it. */
  has(hash: string): boolean {
    return this.waiting.has(hash);
  }

  getStatus(): {
    tasksInQueue: number;
    loadingCount: number;
    cachedCount: number;
    maxConcurrent: number;
    preCacheSizeMB: number;
  } {
    this.cleanUp();
    return {
      tasksInQueue: 0,
      loadingCount: this.loading.size,
      cachedCount: this.waiting.size,
      maxConcurrent: VideoPreloadPolicy.budget.segments,
      preCacheSizeMB: [...this.waiting.values()].reduce((sum, { bytes }) => sum + bytes, 0) / 2 ** 20,
    };
  }

  private cleanUp(): void {
    for (const [hash, { at }] of this.waiting) if (Date.now() - at > expectedFor) this.waiting.delete(hash);
  }
}
