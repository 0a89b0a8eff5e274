import { AppConfig } from '@/domain/models/app_config';
import { decodeObject } from '@/domain/parse';
import { discoverySettings } from '../services/env_config_service';
import { LocalStorage } from '../storage/local_storage';
import { appLog } from '../utils/log_service';
import { fastSelectServer } from './server_selection';

const configKey = 'startup_config_cache';
const configTimeKey = 'startup_config_cache_time';
const configSettingsKey = 'startup_config_settings';
const freshFor = 300_000;

/** Times the start, finds its server and keeps the last good configuration for the next one. */
export class StartupOptimizer {
  static readonly instance = new StartupOptimizer();
  private began = 0;
  private readonly milestones = new Map<string, number>();

  private get elapsed(): number {
    return Math.round(performance.now() - this.began);
  }

  startTiming(): void {
    this.began = performance.now();
    this.recordMilestone('start');
  }

  recordMilestone(name: string): void {
    this.milestones.set(name, this.elapsed);
    // Shown by the browser's own tools, beside the requests of the start.
    performance.mark(name);
    appLog(`[启动优化] ${name}: ${this.elapsed}ms`);
  }

  printReport(): void {
    appLog('========== 启动性能报告 ==========');
    for (const [name, time] of this.milestones) appLog(`  ${name}: ${time}ms`);
    appLog(`  总耗时: ${this.elapsed}ms`);
    appLog('==================================');
  }

  fastSelectServer(isInUse: boolean): Promise<string | null> {
    return fastSelectServer((name) => this.recordMilestone(name), isInUse);
  }

  /** However old it is, when it came from the service of the present settings: better an old one than none. */
  async getCachedConfig(): Promise<AppConfig | undefined> {
    try {
      const keys = [configKey, configTimeKey, configSettingsKey];
      const [text, time, settings] = await Promise.all(keys.map((key) => LocalStorage.get(key)));
      if (!text || !time || settings !== discoverySettings()) return undefined;
      if (Date.now() - (Number(time) || 0) > freshFor) appLog('[启动优化] 配置缓存已过期，但仍可用作fallback');
      const config = decodeObject(text);
      return config ? AppConfig.fromJson(config) : undefined;
    } catch {
      return undefined;
    }
  }

  async cacheConfig(config: object): Promise<void> {
    try {
      const text = JSON.stringify(config);
      await Promise.all([
        LocalStorage.save(configKey, text),
        LocalStorage.save(configTimeKey, String(Date.now())),
        LocalStorage.save(configSettingsKey, discoverySettings()),
      ]);
    } catch {
      // The next start asks the service.
    }
  }
}
