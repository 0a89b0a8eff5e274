/*
 * Starts what the first page can do without, one entry after another from a single table. An entry
 * that returns a promise is waited for before the next begins; one marked `void` is only set
 * going. The starter catches a failure, reports it and moves on, and at the end records the phase
 * for the performance monitor.
 */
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
import { AppErrorHandler } from './app_error_handler';
import { AppInitializer } from './app_initializer';
import { AppLifecycleMonitor } from './app_lifecycle_monitor';
import { AppModules } from './di/app_modules';
import { AppRouter } from './router/app_router';

/**
 * Tells the user that films still play but can no longer be cached.
 */
const diskIsFull = () => ToastService.error('存储空间已满：影片照常播放，但无法缓存');

/** What earlier starts have left behind. */
const cleanUps = [
  () => M3u8FileCleaner.cleanupStale(),
  () => removePackages(ServerConfig.appVersion),
  () => import('@/kit/pictures/picked_files').then((code) => code.PickedFiles.removeOld()),
];

/** Everything that the first page does without, in the order in which it starts. */
export const idleServices: Record<string, () => unknown> = {
  presses: showPresses,
  touches: hearTouchesBesideGlide,
  // Not waited for, so the entries after it do not depend on the pages being prepared. The same
  // holds for the layouts below.
  pages: () => void AppRouter.prepare(),
  layouts: () => void warmUp(),
  // The registry is filled here ahead of the device entry, whose own call to `bootstrap` then
  // finds it done.
  modules() {
    AppModules.instance.bootstrap();
    appLog('[DI] 默认模块注册完成');
  },
  lifecycle: () => AppLifecycleMonitor.start(),
  // Waiting here would hold up the whole list until the disk is full. A failure of the watch
  // itself is dropped, as there is nothing to tell the user.
  disk: () => void host.streams.whenDiskFull().then(diskIsFull, () => {}),
  monitoring: () => MonitoringManager.instance.initialize(),
  // Logs only channel and environment; guid and device id are left out on purpose of the rule that
  // they stay out of the log.
  async device() {
    const { channel, envName } = await AppInitializer.instance.initialize();
    appLog(`[启动优化] AppInitializer 完成: channel=${channel}, env=${envName}`);
  },
  missions: watchMissions,
  // Runs the clean-ups side by side without holding up the list. A promise that rejects stops
  // neither the others nor the start, and is not reported.
  cleanUps: () => void Promise.allSettled(cleanUps.map((cleanUp) => cleanUp())),
  async player() {
    await VideoPlayerOptimizer.instance.initialize();
    appLog('[启动优化] 视频优化器 V1 初始化完成');
  },
  async performance() {
    await DeviceAdaptiveConfig.instance.initialize();
    // Comes after the device config is ready, and is not waited for.
    void KxImagePreloader.fitToDevice();
    appLog(`[视频优化] 设备性能检测完成: ${DeviceAdaptiveConfig.instance.level}`);
  },
  async network() {
    await NetworkQualityService.instance.initialize();
    appLog('[视频优化] 网络质量监控已启动');
  },
  async experiments() {
    await ABTestService.instance.initialize();
    appLog('[视频优化] A/B 测试服务初始化完成');
  },
  films() {
    SmartVideoPreloadService.instance.start();
    appLog('[视频优化] 智能预加载服务已启动');
  },
  segments() {
    VideoSegmentPreloader.instance.setEnabled(true);
    appLog('[视频优化] 视频片段预加载服务已启动');
  },
};

/** One after the other; one that fails is reported and keeps none of the others from starting. */
export async function startIdleServices(): Promise<void> {
  // `Object.values` gives the entries in the order they are written, so moving one in the table
  // changes when it starts.
  for (const start of Object.values(idleServices)) {
    try {
      // Catches both an entry that throws at once and one whose promise rejects. A promise that
      // never settles would keep all later entries from starting.
      await start();
    } catch (error) {
      AppErrorHandler.report(error);
    }
  }
  // Reached after failures as well: it marks that each entry has had its turn, while work that was
  // not waited for may still be running.
  appLog('[视频优化] 所有优化服务初始化完成 ✅');
  PerformanceMonitorService.instance.recordStartupPhase('idle_services_ready', {
    stage: 'idle_after_first_screen',
  });
}
