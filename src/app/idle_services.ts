import { KxImagePreloader } from '@/core/foundation/kx_image_preloader';
import { ServerConfig } from '@/core/globals/server_config';
import { M3u8FileCleaner } from '@/core/playback/m3u8_file_cleaner';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { VideoPlayerOptimizer } from '@/core/playback/video_player_optimizer';
import { ABTestService } from '@/core/reserved/ab_test_service';
import { DeviceAdaptiveConfig } from '@/core/services/device/device_adaptive_config';
import { NetworkQualityService } from '@/core/services/device/network_quality_service';
import { MonitoringManager } from '@/core/services/monitoring/monitoring_manager';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { warmUp } from '@/core/theme/warm_up';
import { appLog } from '@/core/utils/log_service';
import { showPresses } from '@/kit/fingers/show_presses';
import { hearTouchesBesideGlide } from '@/kit/fingers/touch_beside_glide';
import { ToastService } from '@/kit/toast/toast_service';
import { host } from '@/platform/host';
import { watchMissions } from '@/shared/once/telling';
import { removePackages } from '@/shared/update/packages';
import { AppInitializer } from './app_initializer';
import { AppLifecycleMonitor } from './app_lifecycle_monitor';
import { AppModules } from './di/app_modules';
import { AppRouter } from './router/app_router';

/** Everything that the first page does without. */
export async function startIdleServices(): Promise<void> {
  showPresses();
  hearTouchesBesideGlide();
  void AppRouter.prepare();
  void warmUp();
  AppModules.instance.bootstrap();
  appLog('[DI] 默认模块注册完成');
  AppLifecycleMonitor.start();
  host.streams.whenDiskFull().then(
    () => ToastService.error('存储空间已满：影片照常播放，但无法缓存'),
    () => {},
  );
  await MonitoringManager.instance.initialize();
  const { channel, envName } = await AppInitializer.instance.initialize();
  watchMissions();
  void M3u8FileCleaner.cleanupStale();
  void removePackages(ServerConfig.appVersion).catch(() => {});
  appLog(`[启动优化] AppInitializer 完成: channel=${channel}, env=${envName}`);
  await VideoPlayerOptimizer.instance.initialize();
  appLog('[启动优化] 视频优化器 V1 初始化完成');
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
  PerformanceMonitorService.instance.recordStartupPhase('idle_services_ready', {
    stage: 'idle_after_first_screen',
  });
}
