/*
 * Reports page visits to two monitoring services as the navigator pushes and pops entries. Each
 * callback records the view for crash reports first, then starts or ends the page's tracking under
 * the name that the helper returns.
 */
import type { Entry, NavigationObserver } from '@/core/router/navigator';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';

function visit(entry: Entry, previous: Entry | undefined): string {
  // With `||` an empty name becomes 'unknown' too, and both services get the same text.
  const page = entry.name || 'unknown';
  CrashReportService.instance.recordPageView(page, { previousRoute: previous?.name });
  return page;
}

/** Counts the pages that people open and how long they stay. */
export const pageAnalytics: NavigationObserver = {
  didPush: (entry, below) => PerformanceMonitorService.instance.startPageTracking(visit(entry, below)),
  didPop: (entry, below) => PerformanceMonitorService.instance.endPageTracking(visit(entry, below)),
};
