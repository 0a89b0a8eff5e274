/*
 * Keeps one grade for the network, fed from two sides. A name lookup every 30 seconds sets it from
 * the average latency, or to offline when it fails; finished requests add latency samples, and
 * failures in a row set it to poor or veryPoor. Both ways end in setQuality, which tells the
 * listeners and then the monitor. Lookups begin with initialize; bandwidth is averaged for the log
 * and doesn't touch the grade.
 */
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { appLog } from '../../utils/log_service';

/** From the best to none; their order counts. */
export const networkQualities = ['excellent', 'good', 'moderate', 'poor', 'veryPoor', 'offline'] as const;
export type NetworkQuality = (typeof networkQualities)[number];

/**
 * Grades that three failures may turn into poor. Without this check, veryPoor or offline would be
 * lifted to poor.
 */
const goodEnoughToFall = new Set<NetworkQuality>(['excellent', 'good', 'moderate']);

/** One finished request, whatever its outcome. Durations are milliseconds. */
export interface RequestRecord {
  duration: number;
  url: string;
  success: boolean;
  errorType?: string;
  requestId?: string;
  responseId?: string;
  responseSize?: number;
  statusCode?: number;
  timeoutProfile: string;
}

/** Telemetry registers itself here, since it reports over this very network. */
export interface NetworkMonitor {
  recordNetworkRequest(request: RequestRecord): void;
  recordCustomMetric(name: string, value: number, extra: Record<string, unknown>): void;
}

const pingEvery = 30_000;
const pingLimit = 5_000;
const latencySamples = 20;
const bandwidthSamples = 10;

/** One grade for the network, from timed name lookups and from how requests end. */
export class NetworkQualityService {
  static readonly instance = new NetworkQualityService();

  readonly connectionType = 'other';
  monitor: NetworkMonitor | undefined;

  private grade: NetworkQuality = 'good';
  private online = true;
  private readonly latencies: number[] = [];
  private readonly bandwidths: number[] = [];
  private failures = 0;
  private readonly listeners: ((quality: NetworkQuality) => void)[] = [];
  private initialized = false;

  get quality(): NetworkQuality {
    return this.grade;
  }

  get isOnline(): boolean {
    return this.online;
  }

  /** Milliseconds; 0 before the first sample. */
  get averageLatency(): number {
    // With no samples this is 0 / 1, which gives 0 instead of NaN.
    return this.latencies.reduce((sum, each) => sum + each, 0) / (this.latencies.length || 1);
  }

  async initialize(): Promise<void> {
    if (this.initialized) return;
    // Set before the first await, so a second call during the lookup starts no second timer.
    this.initialized = true;
    await this.ping();
    setInterval(() => void this.ping(), pingEvery);
    appLog(`[NetworkQuality] 初始化完成, 在线: ${this.online}`);
  }

  addQualityListener(listener: (quality: NetworkQuality) => void): void {
    this.listeners.push(listener);
  }

  recordRequest(request: RequestRecord): void {
    const { success, errorType, duration, responseSize } = request;
    if (success) {
      keep(this.latencies, duration, latencySamples);
      if (responseSize !== undefined) this.recordBandwidth(responseSize, duration);
    }
    this.monitor?.recordNetworkRequest(request);

    // What the service refuses has travelled well.
    this.failures = success || errorType === 'business_error' ? 0 : this.failures + 1;
    // The third failure in a row gives poor, the fifth veryPoor. A success resets the count but
    // leaves the grade, which waits for the next lookup to rise.
    if (this.failures > 2 && goodEnoughToFall.has(this.grade)) this.setQuality('poor');
    if (this.failures > 4) this.setQuality('veryPoor');
  }

  recordBandwidth(bytes: number, duration: number): void {
    // A duration of 0 would give an infinite sample and spoil the average until it dropped out of
    // the list.
    if (duration <= 0) return;
    const sample = bytes / 1024 / (duration / 1000);
    keep(this.bandwidths, sample, bandwidthSamples);
    // Newer samples weigh more: 100 and then 400 KB/s average (100 * 1 + 400 * 2) / 3 = 300,
    // logged as 300 / 125 = 2.40 Mbps.
    const weights = this.bandwidths.map((_, index) => index + 1);
    const weighted = this.bandwidths.reduce((sum, each, index) => sum + each * weights[index]!, 0);
    const average = weighted / weights.reduce((sum, each) => sum + each, 0);
    appLog(
      `[NetworkQuality] 带宽测量: ${sample.toFixed(1)} KB/s, 平均: ${average.toFixed(1)} KB/s, ` +
        `估算: ${(average / 125).toFixed(2)} Mbps`,
    );
  }

  private async ping(): Promise<void> {
    const started = performance.now();
    try {
      await host.resolver.lookup(settings().probes.quality, pingLimit);
    } catch {
      this.setOnline(false);
      return;
    }
    this.setOnline(true);
    // Lookups and successful requests share this list, so the grade below rests on both.
    keep(this.latencies, Math.round(performance.now() - started), latencySamples);
    const latency = this.averageLatency;
    const limits = [100, 300, 500, 1000];
    // A place in limits is also a place in networkQualities: 250 ms is first below 300, place 1,
    // good. From 1000 ms on no limit fits, and place 4 gives veryPoor.
    const place = limits.findIndex((limit) => latency < limit);
    this.setQuality(networkQualities[place === -1 ? limits.length : place]!);
  }

  private setOnline(online: boolean): void {
    if (online !== this.online) {
      appLog(`[NetworkQuality] 连接状态变化: ${this.online} -> ${online}`);
      this.online = online;
    }
    if (!online) this.setQuality('offline');
  }

  private setQuality(quality: NetworkQuality): void {
    if (quality === this.grade) return;
    appLog(`[NetworkQuality] 网络质量变化: NetworkQuality.${this.grade} -> NetworkQuality.${quality}`);
    // Stored before the listeners run, so that one reading quality sees the new grade. An error in
    // one of them keeps neither the others nor the monitor from being told.
    this.grade = quality;
    for (const listener of this.listeners) {
      try {
        listener(quality);
      } catch (error) {
        appLog(`[NetworkQuality] 监听器错误: ${error}`);
      }
    }
    // The value is the place of the grade, from 0 for excellent to 5 for offline.
    this.monitor?.recordCustomMetric('network_quality', networkQualities.indexOf(quality), {
      quality,
      isOnline: this.online,
      avgLatency: this.averageLatency,
    });
  }
}

function keep(samples: number[], sample: number, limit: number): void {
  samples.push(sample);
  if (samples.length > limit) samples.shift();
}
