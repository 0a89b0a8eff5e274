/*
 * Collects measurements from the frame and memory monitors, page trackers and direct calls in one
 * buffer. They all end in `recordMetric`, which flushes at 100 metrics; a timer flushes what is
 * left every 30 seconds. A flush hands the batch to the upload given to `initialize` and then to
 * `AnalyticsService`. Recording works before `initialize` too, but a batch that fills by then goes
 * only to the events.
 */
import { LogService } from '@/core/utils/log_service';
import type { JsonObject } from '@/domain/parse';
import type { NetworkMonitor, RequestRecord } from '../device/network_quality_service';
import { AnalyticsService } from './analytics_service';
import { FPSMonitor } from './fps_monitor';
import { MemoryMonitor } from './memory_monitor';
import { PagePerformanceTracker } from './page_performance_tracker';
import type { PerformanceMetric } from './performance_metric';

/** Resolves with true when the metrics have arrived; those that have not are not sent again. */
type MetricsUpload = (metrics: readonly PerformanceMetric[]) => Promise<boolean>;

const batchSize = 100;
const flushEvery = 30_000;
const slowFirstFrame = 300;

const log = (text: string) => LogService.instance.debug(`[PerformanceMonitor] ${text}`);

/** Gathers what is measured and hands it on in batches. Starts and pages also stand in the browser's own timeline. */
export class PerformanceMonitorService implements NetworkMonitor {
  static readonly instance = new PerformanceMonitorService();

  private readonly fps = new FPSMonitor();
  private readonly memory = new MemoryMonitor();
  private readonly phases = new Set<string>();
  private readonly pages = new Map<string, PagePerformanceTracker>();
  private launchedAt: number | undefined;
  private buffer: PerformanceMetric[] = [];
  private upload: MetricsUpload | undefined;

  async initialize(upload: MetricsUpload): Promise<void> {
    // The callback doubles as the sign that the timers run; a second call would set them twice.
    if (this.upload) return;
    this.upload = upload;
    log('初始化');
    this.fps.start(() => {
      // `dropped` counts the windows below 50 frames a second since the start, not single frames.
      const { average: value, current, lowCount: dropped } = this.fps;
      this.record('fps', 'fps', value, 'fps', { current, dropped });
    });
    this.memory.start((metric) => this.recordMetric(metric));
    setInterval(() => void this.flush(), flushEvery);
  }

  recordMetric(metric: PerformanceMetric): void {
    this.buffer.push(metric);
    if (this.buffer.length >= batchSize) void this.flush();
  }

  recordCustomMetric(name: string, value: number, extra?: JsonObject, unit?: string): void {
    this.record('custom', name, value, unit, extra);
  }

  recordNetworkRequest({ duration, ...request }: RequestRecord): void {
    const { url, success, statusCode = null, responseSize = null, timeoutProfile } = request;
    const { requestId = null, responseId = null, errorType = null } = request;
    this.record('networkRequest', 'network_request', duration, 'ms', {
      url,
      success,
      statusCode,
      responseSize,
      requestId,
      responseId,
      errorType,
      timeoutProfile,
      retryCount: 0,
      method: 'POST',
    });
  }

  recordVideoFirstFrame(delay: number, videoHash: string): void {
    this.record('videoFirstFrame', 'video_first_frame', delay, 'ms', { videoHash, isShortVideo: true });
    if (delay > slowFirstFrame) log(`⚠️ 视频首帧时间较长: ${delay}ms (阈值: ${slowFirstFrame}ms)`);
  }

  /** The first call counts. */
  markAppLaunchStart(startedAt = Date.now()): void {
    this.launchedAt ??= startedAt;
  }

  markAppLaunchEnd(): void {
    // Without a marked start there is nothing to measure from.
    if (this.launchedAt === undefined) return;
    const duration = Date.now() - this.launchedAt;
    this.recordTime('appLaunch', 'app_launch_time', duration);
    log(`应用启动时间: ${duration}ms`);
  }

  /** Each phase counts once. */
  recordStartupPhase(phase: string, extra?: JsonObject): void {
    // A phase that comes before the launch mark is not remembered, so it can still count later.
    if (this.launchedAt === undefined || this.phases.has(phase)) return;
    this.phases.add(phase);
    // `extra` is spread last, so a `phase` key in it would replace this one.
    this.recordTime('appLaunch', `startup_${phase}`, Date.now() - this.launchedAt, { phase, ...extra });
  }

  startPageTracking(page: string): PagePerformanceTracker {
    const tracker = new PagePerformanceTracker((type, part, value) =>
      this.recordTime(type, `${page}_${part}`, value, { page }),
    );
    // Opening the same page again replaces its entry, but the older tracker still reports when its
    // own frames are drawn.
    this.pages.set(page, tracker);
    return tracker;
  }

  endPageTracking(page: string): void {
    // Completes a page that is left early. If its second frame has been drawn, the tracker has
    // reported already and this does nothing.
    this.pages.get(page)?.markInteractive();
    this.pages.delete(page);
  }

  private recordTime(type: PerformanceMetric['type'], name: string, value: number, extra?: JsonObject): void {
    const end = performance.now();
    // The values come from `Date.now()`, the timeline from `performance.now()`, so the start is
    // counted back from the present. A launch may begin before the timeline does: with an end at
    // 300 and a value of 400 the start would be -100, which `measure` refuses, hence the 0.
    performance.measure(name, { start: Math.max(0, end - value), end });
    this.record(type, name, value, 'ms', extra);
  }

  private record(
    type: PerformanceMetric['type'],
    name: string,
    value: number,
    unit?: string,
    extra?: JsonObject,
  ): void {
    this.recordMetric({ type, name, value, unit, time: Date.now(), extra });
  }

  private async flush(): Promise<void> {
    if (this.buffer.length === 0) return;
    // The buffer is swapped before the `await`, so metrics recorded during an upload go into the
    // next batch and none is sent twice.
    const batch = this.buffer;
    this.buffer = [];
    // A rejection is only logged, and the answer is not looked at: the events below get the batch
    // either way.
    await this.upload?.(batch).catch((error) => log(`上报回调失败: ${error}`));
    AnalyticsService.instance.trackPerformanceMetrics(batch);
  }
}
