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
  if (settings().monitoring === '') return false;
  return send((await import('./monitoring_upload_service')).MonitoringUploadService.instance);
}

const uploadCrashReport = (report: CrashReport) =>
  upload((service) => service.uploadCrashReport(crashReportToJson(report)));

const uploadPerformanceMetrics = (metrics: readonly PerformanceMetric[]) =>
  upload((service) => service.uploadPerformanceMetrics(redact(metrics.map(metricToJson)) as JsonObject[]));

/** Starts everything that watches over the client, one after the other. */
export class MonitoringManager {
  static readonly instance = new MonitoringManager();
  private initialized = false;

  async initialize(): Promise<void> {
    if (this.initialized) return;
    this.initialized = true;
    const started = performance.now();
    LogService.instance.debug(rule);
    log('开始初始化监控服务...');
    try {
      PerformanceMonitorService.instance.markAppLaunchStart();
      await PerformanceMonitorService.instance.initialize(uploadPerformanceMetrics);
      log('✓ 性能监控服务');
      await CrashReportService.instance.initialize(uploadCrashReport);
      log('✓ 崩溃上报服务');
      await AnalyticsService.instance.initialize();
      log('✓ 用户行为分析服务');
      await NetworkQualityService.instance.initialize();
      log('✓ 网络质量监控服务');
      await VideoQualityMonitorService.instance.initialize();
      log('✓ 视频播放质量监控服务');
      log(`所有监控服务初始化完成! 耗时: ${Math.trunc(performance.now() - started)}ms`);
      LogService.instance.debug(rule);
    } catch (error) {
      log(`初始化失败: ${error}`);
    }
  }

  markAppLaunchEnd(): void {
    PerformanceMonitorService.instance.markAppLaunchEnd();
  }
}
