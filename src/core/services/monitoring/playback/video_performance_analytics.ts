/*
 * Turns the events of a playback into figures: each is timed or counted, added to the session and
 * to the totals over all sessions, logged, and sent as a custom metric to
 * PerformanceMonitorService. One session is current at a time, and the methods that record hits,
 * the first frame or waits do nothing without one, so startSession has to come first. Ending a
 * session sends its summary together with the rates so far and moves it to a history of at most
 * 50.
 */
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { VideoQualityManager } from '@/core/playback/video_quality';
import { appLog } from '@/core/utils/log_service';
import type { JsonObject } from '@/domain/parse';
import { DeviceAdaptiveConfig } from '../../device/device_adaptive_config';
import { NetworkQualityService } from '../../device/network_quality_service';
import { PerformanceMonitorService } from '../performance_monitor_service';
import { PerformanceMetrics } from './performance_metrics';
import { VideoPlaybackSession } from './video_playback_session';

const mostSessions = 50;

const log = (text: string) => appLog(`[VideoAnalytics] ${text}`);

/** Follows one playback at a time: how fast it began, how often it waited, and what the preloaders had done for it. */
export class VideoPerformanceAnalytics {
  static readonly instance = new VideoPerformanceAnalytics();

  readonly totals = new PerformanceMetrics();
  /** Ended ones, the oldest first. */
  readonly history: VideoPlaybackSession[] = [];
  /**
   * Undefined between playbacks.
   */
  private session: VideoPlaybackSession | undefined;
  /**
   * Date.now() at the start of the wait that is running, undefined when none is.
   */
  private bufferingSince: number | undefined;

  startSession(videoHash: string): VideoPlaybackSession {
    // Closes and reports a session that is still open, since its player may not have ended it yet.
    this.endSession();
    this.session = new VideoPlaybackSession(videoHash, {
      networkQuality: NetworkQualityService.instance.quality,
      connectionType: NetworkQualityService.instance.connectionType,
      deviceLevel: DeviceAdaptiveConfig.instance.level,
      qualityLevel: VideoQualityManager.instance.level,
    });
    log(`会话开始: ${this.session.sessionId}`);
    return this.session;
  }

  /** A player that goes late does not end the session of the next one when it names its own. */
  endSession(session = this.session): void {
    // When film B starts while A is open, startSession has ended A already; A's own late call then
    // finds B here and returns, so A enters the history once.
    if (!session || session !== this.session) return;
    // Comes before toJson, which would otherwise take the current time as the end at each of its
    // two calls below.
    session.end();
    this.history.push(session);
    if (this.history.length > mostSessions) this.history.shift();
    const { preloadHitRate, cacheHitRate, avgStartupTime, avgStallDuration } = this.totals;
    const rates = { preloadHitRate, cacheHitRate, avgStartupTime, avgStallDuration };
    log(`上报会话: ${JSON.stringify(session.toJson())}`);
    this.report('video_session_summary', 0, { ...session.toJson(), ...rates });
    log(`会话结束: ${session.sessionId}`);
    this.session = undefined;
  }

  recordFirstFrame(): void {
    const { session } = this;
    if (!session) return;
    // Each call adds one more startup to the totals, so a session should get here once;
    // measurePlayback sees to that with hasBegun.
    const delay = session.showFirstFrame();
    this.totals.addStartup(delay);
    log(`首帧显示: ${delay}ms`);
    const { videoHash, about, usedPreload, usedCache } = session;
    PerformanceMonitorService.instance.recordVideoFirstFrame(delay, videoHash);
    const { networkQuality } = about;
    this.report('video_startup_time', delay, {
      videoHash,
      networkQuality,
      usedPreload,
      usedCache,
      ...this.preloadResourceSnapshot(),
    });
  }

  startBuffering(): void {
    if (!this.session) return;
    this.bufferingSince = Date.now();
    log('缓冲开始');
  }

  endBuffering(): void {
    const { session, bufferingSince } = this;
    // An end without a start has nothing to measure from, and a second end in a row is dropped
    // because the first one cleared the mark.
    if (!session || bufferingSince === undefined) return;
    this.bufferingSince = undefined;
    const duration = Date.now() - bufferingSince;
    session.stalls.push(duration);
    // A wait from 1000 to 1350 adds 350 to the session's own list and to the totals, which outlive
    // the session.
    this.totals.addStall(duration);
    log(`缓冲结束: ${duration}ms`);
    const { videoHash, stalls } = session;
    this.report('video_buffering', duration, { videoHash, bufferingCount: stalls.length });
  }

  /** Whether the beginning of the film had been fetched before. */
  recordCacheUsage(hit: boolean): void {
    if (!this.session) return;
    this.session.usedCache = hit;
    // Counted before the report reads the rate, so that this playback is part of it: a hit after a
    // single miss is sent as 0.5.
    this.totals.cache.add(hit);
    log(`缓存: ${hit ? '命中' : '未命中'}`);
    this.reportHit('video_cache_hit', hit, this.totals.cacheHitRate);
  }

  /** Whether the film's playlist had been fetched before. */
  recordPreloadUsage(hit: boolean): void {
    if (!this.session) return;
    this.session.usedPreload = hit;
    this.totals.preload.add(hit);
    log(`预加载: ${hit ? '命中' : '未命中'}`);
    this.reportHit('video_preload_hit', hit, this.totals.preloadHitRate);
  }

  reportPreloadResourceSnapshot(): void {
    // Needs no session, unlike the two hit reports, and so carries no videoHash.
    const snapshot = { reason: 'playback_start', ...this.preloadResourceSnapshot() };
    this.report('video_preload_resource_snapshot', 1, snapshot);
  }

  private reportHit(name: string, hit: boolean, hitRate: number): void {
    // Both callers have returned already when there is no session, so the assertion holds; a new
    // caller has to check for itself.
    const { videoHash } = this.session!;
    this.report(name, hit ? 1 : 0, { videoHash, hitRate, ...this.preloadResourceSnapshot() });
  }

  /**
   * Read anew at each call, so an event carries the state of both preloaders at its own moment and
   * not at the start of the session.
   */
  private preloadResourceSnapshot(): JsonObject {
    const playlists = SmartVideoPreloadService.instance.getStatus();
    const segments = VideoSegmentPreloader.instance.getStatus();
    return {
      preloadHitRate: this.totals.preloadHitRate,
      cacheHitRate: this.totals.cacheHitRate,
      smartQueueSize: playlists.queueSize,
      smartCacheSize: playlists.cacheSize,
      smartLoadingCount: playlists.loadingCount,
      smartMaxConcurrent: playlists.maxConcurrent,
      segmentTasksInQueue: segments.tasksInQueue,
      segmentLoadingCount: segments.loadingCount,
      segmentCachedCount: segments.cachedCount,
      segmentMaxConcurrent: segments.maxConcurrent,
      segmentPreCacheSizeMB: segments.preCacheSizeMB,
    };
  }

  private report(name: string, value: number, extra: JsonObject): void {
    PerformanceMonitorService.instance.recordCustomMetric(name, value, extra);
  }
}
