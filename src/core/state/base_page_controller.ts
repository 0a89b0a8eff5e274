import { useEffect } from 'react';
import { AnalyticsService } from '@/core/services/monitoring/analytics_service';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { Store } from './notifier';
import { useOwned } from './use_owned';

type Params = Record<string, unknown>;

/** What happens on a larger page: its state, what it listens to, and its entries in the statistics. */
export abstract class BasePageController<S extends object> extends Store<S> {
  /** The name under which the page is counted. */
  abstract readonly pageName: string;
  /** Ended with the page. */
  protected readonly subscriptions: (() => void)[] = [];
  private initialized = false;

  /** Called once, after the page's first frame. */
  async initialize(): Promise<void> {
    if (this.initialized || this.disposed) return;
    this.initialized = true;
    PerformanceMonitorService.instance.startPageTracking(this.pageName);
    AnalyticsService.instance.trackPageEnter(this.pageName);
    CrashReportService.instance.recordPageView(this.pageName);
    await this.onInit();
  }

  /** Loads what the page shows and subscribes to events. */
  protected async onInit(): Promise<void> {}

  trackEvent(name: string, params: Params = {}): void {
    AnalyticsService.instance.trackEvent('custom', name, { page: this.pageName, ...params });
  }

  trackButtonClick(button: string, params: Params = {}): void {
    AnalyticsService.instance.trackButtonClick(button, { page: this.pageName, ...params });
  }

  trackPageView(): void {
    AnalyticsService.instance.trackEvent('pageView', this.pageName);
  }

  override dispose(): void {
    if (this.disposed) return;
    for (const stop of this.subscriptions.splice(0)) stop();
    PerformanceMonitorService.instance.endPageTracking(this.pageName);
    AnalyticsService.instance.trackPageLeave(this.pageName);
    super.dispose();
  }
}

/** A controller that lives exactly as long as the page that asks for it. */
export function usePageController<C extends BasePageController<object>>(create: () => C): C {
  const controller = useOwned(create);
  useEffect(() => {
    void controller.initialize();
  }, [controller]);
  return controller;
}
