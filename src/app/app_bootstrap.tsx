import type { ReactNode } from 'react';
import { AESByteUtils } from '@/core/foundation/aes_byte_utils';
import { KxImagePreloader } from '@/core/foundation/kx_image_preloader';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { VideoPlayerOptimizer } from '@/core/playback/video_player_optimizer';
import { navigator } from '@/core/router/navigator';
import { DeviceAdaptiveConfig } from '@/core/services/device_adaptive_config';
import { KxService } from '@/core/services/kx_service';
import { ABTestService } from '@/core/services/monitoring/ab_test_service';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { afterFrame } from '@/core/services/monitoring/drawn_frames';
import { MonitoringManager } from '@/core/services/monitoring/monitoring_manager';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { NetworkQualityService } from '@/core/services/network_quality_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { LocalStorage } from '@/core/storage/local_storage';
import { applyTheme } from '@/core/theme/apply_theme';
import { appLog } from '@/core/utils/log_service';
import { phone } from '@/platform/phone';
import { M3u8FileCleaner } from '@/shared/not_yet';
import { AppErrorHandler } from './app_error_handler';
import { AppInitializer } from './app_initializer';
import { AppLifecycleMonitor } from './app_lifecycle_monitor';
import { BootstrapFailureApp } from './bootstrap_failure_app';
import { AppModules } from './di/app_modules';
import { KxApp } from './kx_app';
import { pageAnalytics } from './navigation_observers';
import { AppRouter } from './router/app_router';

const { instance: performance } = PerformanceMonitorService;

/** Nobody waits for it: a failure is reported, and the client goes on without. */
const inBackground = (work: Promise<unknown>): void => void work.catch((error) => AppErrorHandler.report(error));

/** Starts the client once: first what is seen, then everything that can wait. */
export class AppBootstrap {
  private started = false;

  constructor(
    private readonly launchedAt: number,
    /** Puts a view on the screen, in place of the one before. */
    private readonly show: (view: ReactNode) => void,
  ) {}

  async start(): Promise<void> {
    if (this.started) return;
    this.started = true;
    try {
      performance.markAppLaunchStart(this.launchedAt);
      performance.recordStartupPhase('widgets_ready');
      NetworkQualityService.instance.monitor = performance;
      AppLifecycleMonitor.start();
      inBackground(this.initializeCritical());
      AppModules.instance.bootstrap();
      appLog('[DI] 默认模块注册完成');
      performance.recordStartupPhase('before_run_app');
      AppRouter.install();
      UserSessionService.showSignedOut = async (code) =>
        (await import('@/features/auth/login_out_dialog')).showLoginOutDialog(code);
      navigator.observers.push(pageAnalytics);
      await AppRouter.prefetch('/');
      void navigator.push('/');
      applyTheme();
      this.show(<KxApp />);
      void AppRouter.prefetch('/index');
      afterFrame(() => {
        performance.recordStartupPhase('first_frame', { stage: 'before_first_frame_complete' });
        appLog(`[启动优化] 首帧显示: ${Date.now() - this.launchedAt}ms`);
      });
      this.scheduleDeferred();
    } catch (error) {
      // Not waited for: the host may be what failed.
      void CrashReportService.instance.recordZoneError(error, { stage: 'app_bootstrap' });
      performance.recordStartupPhase('bootstrap_failed', { error: String(error) });
      this.show(<BootstrapFailureApp message={String(error)} />);
    }
  }

  /** Nothing on the screen waits for these. */
  private async initializeCritical(): Promise<void> {
    phone.allowOrientations(['portrait']);
    await Promise.all([
      LocalStorage.init(),
      AESByteUtils.initialize().then((warm) => appLog(warm ? '[解密] 工作线程已就绪' : '[解密] 工作线程未启动')),
      KxImagePreloader.initialize().then(() => appLog('[图片] 工作线程已就绪')),
    ]);
  }

  private scheduleDeferred(): void {
    setTimeout(() => KxService.setAppBarLight(), 50);
    setTimeout(() => inBackground(this.startIdleServices()), 100);
    setTimeout(async () => {
      await VideoPlayerOptimizer.instance.initialize();
      appLog('[启动优化] 视频优化器 V1 初始化完成');
    }, 200);
  }

  private async startIdleServices(): Promise<void> {
    await MonitoringManager.instance.initialize();
    MonitoringManager.instance.markAppLaunchEnd();
    const { channel, envName } = await AppInitializer.instance.initialize();
    void M3u8FileCleaner.cleanupStale();
    appLog(`[启动优化] AppInitializer 完成: channel=${channel}, env=${envName}`);
    await DeviceAdaptiveConfig.instance.initialize();
    void KxImagePreloader.fitToDevice();
    appLog(`[视频优化] 设备性能检测完成: ${DeviceAdaptiveConfig.instance.level}`);
    await NetworkQualityService.instance.initialize();
    appLog('[视频优化] 网络质量监控已启动');
    await ABTestService.instance.initialize();
    appLog('[视频优化] A/B 测试服务初始化完成');
    SmartVideoPreloadService.instance.start();
    appLog('[视频优化] 智能预加载服务已启动');
    VideoSegmentPreloader.instance.setEnabled(true);
    appLog('[视频优化] 视频片段预加载服务已启动');
    appLog('[视频优化] 所有优化服务初始化完成 ✅');
    performance.recordStartupPhase('idle_services_ready', { stage: 'idle_after_first_screen' });
  }
}
