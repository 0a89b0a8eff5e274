/*
 * Passes the phone's changes of state, memory warnings and connectivity on to preloading,
 * downloads, pictures and reporting. A change of state first runs its entry in the table of
 * reactions and is then announced on the event bus. Subscriptions are made once and last as long
 * as the client.
 */
import { Application } from '@/core/foundation/event_bus';
import { AppLifecycleChangedEvent } from '@/core/foundation/events';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoPreloadPolicy } from '@/core/playback/preload/video_preload_policy';
import { AnalyticsService } from '@/core/services/monitoring/analytics_service';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import type { LifecycleState } from '@/platform/contract/phone';
import { phone } from '@/platform/phone';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';

const { instance: reports } = CrashReportService;
const { instance: analytics } = AnalyticsService;
const { instance: downloads } = DownloadQueueService;

/**
 * Policy and service are each told, so both have to be switched together.
 */
function preload(foreground: boolean): void {
  VideoPreloadPolicy.setVideoPreloadAppForeground(foreground);
  SmartVideoPreloadService.instance.setAppForeground(foreground);
}

/**
 * The record type demands an entry for each state, so a new state does not compile until it has a
 * reaction.
 */
const reactions: Record<LifecycleState, () => void> = {
  resumed() {
    reports.addBreadcrumb('应用恢复到前台');
    analytics.trackEvent('custom', 'app_resumed');
    preload(true);
    downloads.resumeAfterBackground();
  },
  // Preloading stops as soon as the client loses the front, while downloads go on until it is
  // paused.
  inactive: () => preload(false),
  hidden: () => preload(false),
  paused() {
    reports.addBreadcrumb('应用进入后台');
    analytics.trackEvent('custom', 'app_paused');
    preload(false);
    downloads.pauseAllForBackground();
  },
  detached: () => reports.addBreadcrumb('应用关闭'),
};

/**
 * Never set back: a second start would otherwise subscribe again and double each reaction and
 * event.
 */
let watching = false;

/** Ties the services to what the phone does with the client. */
export const AppLifecycleMonitor = {
  start(): void {
    if (watching) return;
    watching = true;
    phone.lifecycle.subscribe(() => this.didChangeAppLifecycleState(phone.lifecycle.value));
    phone.onMemoryPressure(() => this.didHaveMemoryPressure());
    // Runs at each change to something other than 'none', so a move from one network to another
    // retries failed pictures too.
    phone.connectivity.subscribe(() => phone.connectivity.value !== 'none' && PictureLoader.retryFailed());
  },

  didChangeAppLifecycleState(state: LifecycleState): void {
    reactions[state]();
    // Fired after the reaction, so listeners find preloading and downloads already switched. The
    // event is built without the state.
    Application.eventBus.fire(new AppLifecycleChangedEvent());
  },

  didHaveMemoryPressure(): void {
    void reports.recordWarning();
    analytics.trackEvent('custom', 'memory_pressure');
    KxCachedImage.handleMemoryPressure();
  },
};
