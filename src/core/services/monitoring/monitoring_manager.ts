/*
 * Starts the services for performance, crashes, behaviour, network and video in turn, and gives
 * the first two a function to send with. Both functions go through `upload`, which loads the
 * sending code on demand and answers whether the data arrived. Crash reports and metrics are
 * turned into plain JSON on the way.
 */
import { VideoQualityMonitorService } from '@/core/playback/video_quality';
import { LogService } from '@/core/utils/log_service';
import { redact } from '@/core/utils/redact';
import type { JsonObject } from '@/domain/parse';
import { settings } from '@/platform/settings';
import { NetworkQualityService } from '../device/network_quality_service';
import { AnalyticsService } from './analytics_service';
import { type CrashReport, crashReportToJson } from './crash_report';
import { CrashReportService } from './crash_report_service';
import type { MonitoringUploadService } from './monitoring_upload_service';
import { metricToJson, type PerformanceMetric } from './performance_metric';
import { PerformanceMonitorService } from './performance_monitor_service';

const rule = '═'.repeat(52);
const log = (text: string) => LogService.instance.debug(`[MonitoringManager] ${text}`);

/** The code for it comes with the first thing to send: most phones never send any. */
async function upload(send: (service: MonitoringUploadService) => Promise<boolean>): Promise<boolean> {
  // The settings are read at each call, and an empty address answers false before the import, so
  // nothing is loaded in vain.
  if (settings().monitoring === '') return false;
  return send((await import('./monitoring_upload_service')).MonitoringUploadService.instance);
}

const uploadCrashReport = (report: CrashReport) =>
  upload((service) => service.uploadCrashReport(crashReportToJson(report)));

/**
 * Conversion comes first, so that `redact` works on the very form that is sent.
 */
const uploadPerformanceMetrics = (metrics: readonly PerformanceMetric[]) =>
  upload((service) => service.uploadPerformanceMetrics(redact(metrics.map(metricToJson)) as JsonObject[]));

/** Starts everything that watches over the client, one after the other. */
export class MonitoringManager {
  static readonly instance = new MonitoringManager();
  private initialized = false;

  async initialize(): Promise<void> {
    if (this.initialized) return;
    // Set before the first `await`: a second call during the start returns at once, without
    // waiting for the services.
    this.initialized = true;
    const started = performance.now();
    LogService.instance.debug(rule);
    log('开始初始化监控服务...');
    // Comes before the services, as startup phases are dropped while no launch is marked. An
    // earlier mark stays in force.
    PerformanceMonitorService.instance.markAppLaunchStart();
    const services: Record<string, () => Promise<void>> = {
      性能监控服务: () => PerformanceMonitorService.instance.initialize(uploadPerformanceMetrics),
      崩溃上报服务: () => CrashReportService.instance.initialize(uploadCrashReport),
      用户行为分析服务: () => AnalyticsService.instance.initialize(),
      网络质量监控服务: () => NetworkQualityService.instance.initialize(),
      视频播放质量监控服务: () => VideoQualityMonitorService.instance.initialize(),
    };
    // Each service starts only when the one before has settled. One that rejects is logged and
    // does not hold back the rest.
    for (const [name, start] of Object.entries(services))
      await start().then(
        () => log(`✓ ${name}`),
        (error: unknown) => log(`初始化失败: ${name} ${error}`),
      );
    log(`所有监控服务初始化完成! 耗时: ${Math.trunc(performance.now() - started)}ms`);
    LogService.instance.debug(rule);
  }

  markAppLaunchEnd(): void {
    PerformanceMonitorService.instance.markAppLaunchEnd();
  }
}
