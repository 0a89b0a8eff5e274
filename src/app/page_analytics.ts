import type { Entry, NavigationObserver } from '@/core/router/navigator';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';

const nameOf = (entry: Entry | undefined): string => entry?.name || 'unknown';

/** A report of an error names the page that the person sees. */
const visit = (entry: Entry | undefined, previous: Entry | undefined): void =>
  CrashReportService.instance.recordPageView(nameOf(entry), { previousRoute: previous?.name });

/** Counts the pages that people open and how long they stay. */
export const pageAnalytics: NavigationObserver = {
  didPush(entry, below) {
    visit(entry, below);
    PerformanceMonitorService.instance.startPageTracking(nameOf(entry));
  },
  didPop(entry, below) {
    visit(below, entry);
    PerformanceMonitorService.instance.endPageTracking(nameOf(entry));
  },
};
