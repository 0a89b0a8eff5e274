import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { appLog } from '../../utils/log_service';

/** How a download is split and paced. Times are milliseconds, sizes bytes. */
interface DownloadConfig {
  readonly chunkSize: number;
  /** Chunks at the same time. */
  readonly concurrent: number;
  readonly timeout: number;
  readonly receiveTimeout: number;
  /** Attempts after the first for one chunk. */
  readonly maxRetries: number;
  readonly delayMs: number;
}

/** The grades of downloads; those of the whole network are in `network_quality_service`. */
export type NetworkQuality = 'excellent' | 'good' | 'fair' | 'poor' | 'unknown';

const mebibyte = 1024 * 1024;
const config = (
  megabytes: number,
  concurrent: number,
  seconds: number,
  maxRetries: number,
  delayMs: number,
): DownloadConfig => ({
  chunkSize: megabytes * mebibyte,
  concurrent,
  timeout: seconds * 1000,
  receiveTimeout: seconds * 2000,
  maxRetries,
  delayMs,
});
const configs: Record<Exclude<NetworkQuality, 'unknown'>, DownloadConfig> = {
  excellent: config(8, 6, 15, 2, 500),
  good: config(4, 4, 30, 3, 1000),
  fair: config(2, 2, 60, 5, 2000),
  poor: config(1, 1, 90, 8, 3000),
};

const lookupLimit = 5_000;
const measuredFor = 300_000;
const speedTestTimeouts = { connect: 10_000, receive: 30_000 };

/** Measures once how fast files arrive, and tells the downloads how to make the best of it. */
export class NetworkAdaptiveService {
  static readonly instance = new NetworkAdaptiveService();

  private quality: NetworkQuality = 'unknown';
  private config = configs.good;
  private measured = { speed: 0, at: 0 };

  async getOptimalConfig(): Promise<DownloadConfig> {
    if (this.quality === 'unknown') await this.detectNetwork();
    return this.config;
  }

  async detectNetwork(): Promise<void> {
    if (!(await isConnected())) {
      appLog('[NetworkAdaptive] 无网络连接');
      this.quality = 'unknown';
      this.config = configs.poor;
      return;
    }
    const now = Date.now();
    if (this.measured.speed > 0 && now - this.measured.at < measuredFor) return;
    const speed = await measureSpeed();
    this.measured = { speed, at: now };
    const megabits = (speed / mebibyte) * 8;
    this.quality = megabits > 10 ? 'excellent' : megabits > 5 ? 'good' : megabits > 1 ? 'fair' : 'poor';
    this.config = configs[this.quality];
    appLog(`[NetworkAdaptive] 网络检测完成: 质量=${this.quality}, 速度=${Math.round(speed / 1024)} KB/s`);
  }
}

async function isConnected(): Promise<boolean> {
  try {
    return (await host.resolver.lookup(settings().probes.quality, lookupLimit)).length > 0;
  } catch {
    return false;
  }
}

/** Bytes per second over the test files that arrive. */
async function measureSpeed(): Promise<number> {
  let bytes = 0;
  let milliseconds = 0;
  for (const url of settings().speedTests) {
    const started = performance.now();
    try {
      // The bytes are counted where they arrive and never enter the page.
      const { status, length } = await host.http.request({ url, answer: 'stream', timeouts: speedTestTimeouts });
      if (status !== 200) throw new Error(`Status ${status}`);
      bytes += length;
      milliseconds += performance.now() - started;
    } catch (error) {
      appLog(`[NetworkAdaptive] 测速URL失败: ${url} ${error}`);
    }
  }
  return milliseconds > 0 ? Math.round((bytes * 1000) / milliseconds) : 0;
}
