/*
 * Reads the resident memory from the host every 30 seconds and makes a metric in megabytes of it,
 * along with the highest reading so far. `sample` does the sum without a timer.
 */
import { LogService } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import type { PerformanceMetric } from './performance_metric';

const megabyte = 2 ** 20;
const sampleEvery = 30_000;
const high = 500;

const log = (text: string) => LogService.instance.debug(`[MemoryMonitor] ${text}`);

export class MemoryMonitor {
  private peak = 0;
  private isRunning = false;

  start(record: (metric: PerformanceMetric) => void): void {
    if (this.isRunning) return;
    this.isRunning = true;
    setInterval(async () => {
      try {
        record(this.sample(await host.system.residentMemory()));
      } catch {
        // One sample less.
      }
    }, sampleEvery);
    log('开始监控');
  }

  sample(bytes: number): PerformanceMetric {
    this.peak = Math.max(this.peak, bytes);
    // 3,145,728 bytes give 3. The extra keeps the exact bytes beside it.
    const value = bytes / megabyte;
    if (value > high) log(`⚠️ 内存使用较高: ${value.toFixed(1)}MB`);
    const extra = { peak: this.peak / megabyte, bytes };
    return { type: 'memory', name: 'memory_usage', value, unit: 'MB', time: Date.now(), extra };
  }
}
