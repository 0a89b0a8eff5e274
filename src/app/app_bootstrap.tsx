import type { ReactNode } from 'react';
import { AESByteUtils } from '@/core/foundation/aes_byte_utils';
import { KxImagePreloader } from '@/core/foundation/kx_image_preloader';
import { navigator } from '@/core/router/navigator';
import { NetworkQualityService } from '@/core/services/device/network_quality_service';
import { KxService } from '@/core/services/kx_service';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { afterFrame } from '@/core/services/monitoring/drawn_frames';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { LocalStorage } from '@/core/storage/local_storage';
import { applyTheme } from '@/core/theme/apply_theme';
import { appLog } from '@/core/utils/log_service';
import { wait } from '@/core/utils/wait';
import { phone } from '@/platform/phone';
import { AppErrorHandler } from './app_error_handler';
import { BootstrapFailureApp } from './bootstrap_failure_app';
import { KxApp } from './kx_app';
import { pageAnalytics } from './page_analytics';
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
      // What a start asks for is counted, and what fails in it reported, as soon as there is somebody to send it.
      NetworkQualityService.instance.monitor = performance;
      CrashReportService.instance.listen();
      performance.recordStartupPhase('widgets_ready');
      inBackground(this.initializeCritical());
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
    setTimeout(() => performance.markAppLaunchEnd(), 100);
    inBackground(
      firstPageStands().then(async () => {
        const { startIdleServices } = await idleServices();
        await startIdleServices();
      }),
    );
  }
}

/** The host may be away at this moment: what it hands out is asked for until it comes. */
async function idleServices(): Promise<typeof import('./idle_services')> {
  for (;;) {
    try {
      return await import('./idle_services');
    } catch {
      await wait(2000);
    }
  }
}

/** How long the first page has the device for itself. */
const rest = 600;
/** A start that leads nowhere is watched over all the same. */
const longestStart = 10_000;

async function firstPageStands(): Promise<void> {
  let stop = () => {};
  const hasLeft = new Promise<void>((resolve) => {
    stop = navigator.subscribe(() => {
      if (navigator.topPage?.name !== '/') resolve();
    });
  });
  await Promise.race([hasLeft, wait(longestStart)]);
  stop();
  await wait(rest);
}
