import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { LogService } from '@/core/utils/log_service';

/** Failures that are known and harmless, by all the words that stand in them. */
const harmless = [
  ['No host specified in URI', '/storage/'],
  ['MissingPluginException', 'screen_brightness'],
];

export const isHarmless = (error: unknown): boolean =>
  harmless.some((words) => words.every((word) => String(error).includes(word)));

/** Hands every error that nobody caught to the crash reporter. None of them ends the client. */
export const AppErrorHandler = {
  configure(): void {
    window.addEventListener('error', ({ error, message, filename, lineno, colno }) => {
      // An error of a worker comes without its object.
      this.report(error ?? `${message} (${filename}:${lineno}:${colno})`);
    });
    window.addEventListener('unhandledrejection', ({ reason }) => this.report(reason));
  },

  report(error: unknown): void {
    if (isHarmless(error)) return;
    LogService.instance.error('Nobody caught this', error);
    void CrashReportService.instance.recordZoneError(error);
  },

  /** For errors that come up while views are drawn. */
  reportView(error: unknown, { componentStack }: { componentStack?: string | null } = {}): void {
    LogService.instance.error('A view failed', error);
    void CrashReportService.instance.recordFrameworkError(error, componentStack ?? undefined);
  },
};
