import { LogService } from '@/core/utils/log_service';
import { redact, redactText } from '@/core/utils/redact';
import { isObject, type JsonObject } from '@/domain/parse';
import type { Fault } from '@/platform/contract/faults';
import { host } from '@/platform/host';
import type { AppError } from '../../errors/app_error';
import { ErrorHandlerService } from '../../errors/error_handler_service';
import { appInfo, deviceInfo } from './about_client';
import { type CrashReport, type CrashSeverity, crashReportFromJson, crashReportToJson } from './crash_report';
import { clockId, localTimestamp } from './local_timestamp';
import { PendingFile } from './pending_file';

const mostBreadcrumbs = 50;
const mostPending = 100;
/** Milliseconds in which the same error counts once: it came by two ways, or comes with every frame. */
const sameFor = 1_000;

/** Resolves with true when the report has arrived. */
export type CrashUpload = (report: CrashReport) => Promise<boolean>;

interface Incident {
  eventType: string;
  severity: CrashSeverity;
  message: string;
  stackTrace?: string;
  exceptionType?: string;
  extra?: JsonObject;
}

const log = (text: string) => LogService.instance.debug(`[CrashReport] ${text}`);

/** Whatever was thrown, in words: also the answers and other plain objects that some code throws. */
function wordsOf(error: unknown): string {
  if (error instanceof Error || !isObject(error)) return String(error);
  try {
    return JSON.stringify(error);
  } catch {
    return `{ ${Object.keys(error).join(', ')} }`;
  }
}

const describe = (error: unknown): Pick<Incident, 'message' | 'stackTrace' | 'exceptionType'> => ({
  message: wordsOf(error),
  stackTrace: error instanceof Error ? error.stack : undefined,
  exceptionType: error instanceof Error ? error.name : typeof error,
});

/**
 * Turns errors into reports that say what happened before them. A report is on the disk before it is sent and leaves
 * it when it has arrived, so that the end of the client costs none. No operation fails.
 */
export class CrashReportService {
  static readonly instance = new CrashReportService();

  private readonly breadcrumbs: string[] = [];
  private readonly session = `s_${Date.now()}`;
  private route = 'unknown';
  private previousRoute: string | undefined;
  private readonly file = new PendingFile('pending_crash_reports.json');
  private loading: Promise<void> | undefined;
  private pending: CrashReport[] = [];
  private readonly underway = new Set<CrashReport>();
  private upload: CrashUpload | undefined;
  private isListening = false;
  private last = { trace: '', time: 0 };

  /** Hears of errors from now on. They are kept until there is a way to send them. */
  listen(): void {
    if (this.isListening) return;
    this.isListening = true;
    ErrorHandlerService.instance.addListener((error) => this.takeClassified(error));
  }

  /** Sends what earlier starts left behind and this one has met. */
  async initialize(upload: CrashUpload): Promise<void> {
    if (this.upload) return;
    this.upload = upload;
    await this.load().catch((error) => log(`加载失败: ${error}`));
    void this.flush();
    this.listen();
    void this.watchHost();
    log('初始化完成');
  }

  addBreadcrumb(message: string): void {
    this.breadcrumbs.push(`[${localTimestamp()}] ${redactText(message)}`);
    if (this.breadcrumbs.length > mostBreadcrumbs) this.breadcrumbs.shift();
  }

  recordPageView(route: string, { previousRoute = this.route }: { previousRoute?: string } = {}): void {
    this.previousRoute = previousRoute;
    this.route = route;
    this.addBreadcrumb(`页面访问: ${route}`);
  }

  /** For errors that nobody caught. */
  recordZoneError(error: unknown, extra?: JsonObject): Promise<void> {
    return this.record({ eventType: 'zone_error', severity: 'fatal', ...describe(error), extra });
  }

  /**
   * For errors of the platform below the client, which is its host. Resolves when the report is on the disk: the host
   * forgets the fault then.
   */
  async recordPlatformError({ name, message, stack, place, time }: Fault): Promise<void> {
    const report = await this.createReport({
      eventType: 'platform_error',
      severity: 'fatal',
      message,
      stackTrace: stack,
      exceptionType: name,
      extra: { place, happenedAt: localTimestamp(time) },
    });
    await this.keep(report);
    void this.offer(report);
  }

  /** For errors that come up while views are drawn; `context` says in which. */
  recordFrameworkError(error: unknown, context?: string): Promise<void> {
    const extra = { library: 'react', context: context ?? null };
    return this.record({ eventType: 'framework_error', severity: 'fatal', ...describe(error), extra });
  }

  recordError(error: unknown, extra?: JsonObject): Promise<void> {
    return this.record({ eventType: 'app_error', severity: 'error', ...describe(error), extra });
  }

  /** The phone runs out of memory. */
  recordWarning(): Promise<void> {
    return this.record({ eventType: 'warning', severity: 'warning', message: '内存压力警告' });
  }

  private async record(incident: Incident): Promise<void> {
    if (this.isRepeated(incident)) return;
    const report = await this.createReport(incident);
    await this.keep(report);
    await this.offer(report);
  }

  private isRepeated({ stackTrace: trace = '' }: Incident): boolean {
    const { last } = this;
    this.last = { trace, time: Date.now() };
    return trace !== '' && trace === last.trace && this.last.time - last.time < sameFor;
  }

  /** Whatever may change is read before anything is waited for. */
  private async createReport(incident: Incident): Promise<CrashReport> {
    const { eventType, severity, message, stackTrace, exceptionType, extra } = incident;
    const about = {
      id: clockId('CR'),
      severity,
      message: redactText(message),
      stackTrace: stackTrace && redactText(stackTrace),
      time: Date.now(),
      appInfo: appInfo(),
      extra: redact({
        eventType,
        ...(exceptionType && { exceptionType }),
        context: this.contextOf(extra),
        runtime: { isWeb: false, buildMode: 'release' },
        ...extra,
      }) as JsonObject,
      breadcrumbs: [...this.breadcrumbs],
    };
    return { ...about, deviceInfo: await deviceInfo() };
  }

  private contextOf({ requestId, responseId, context }: JsonObject = {}): JsonObject {
    return {
      route: this.route,
      ...(this.previousRoute !== undefined && { previousRoute: this.previousRoute }),
      sessionId: this.session,
      ...(requestId != null && { requestId }),
      ...(responseId != null && { responseId }),
      ...(isObject(context) && context),
    };
  }

  private async keep(report: CrashReport): Promise<void> {
    this.pending.push(report);
    await this.save();
  }

  private async offer(report: CrashReport): Promise<void> {
    if (!this.upload || this.underway.has(report) || !this.pending.includes(report)) return;
    this.underway.add(report);
    const isAccepted = await this.upload(report).catch((error) => log(`上报失败: ${error}`));
    this.underway.delete(report);
    if (isAccepted !== true) return;
    this.pending = this.pending.filter((one) => one !== report);
    await this.save();
  }

  private async flush(): Promise<void> {
    for (const report of [...this.pending]) await this.offer(report);
  }

  private async save(): Promise<void> {
    try {
      // A file that was not read yet holds reports that are not in the list.
      await this.load();
      await this.file.write(() => {
        this.pending = this.pending.slice(-mostPending);
        return this.pending.map(crashReportToJson);
      });
    } catch (error) {
      log(`保存失败: ${error}`);
    }
  }

  /** Reads the file once; one that the host could not give is asked for again, a damaged one is given up. */
  private load(): Promise<void> {
    const read = async () => {
      const stored = await this.file.read().catch((error) => {
        if (!(error instanceof SyntaxError)) throw error;
        log(`加载失败: ${error}`);
      });
      if (Array.isArray(stored)) this.pending.unshift(...stored.filter(isObject).map(crashReportFromJson));
      log(`加载 ${this.pending.length} 条待上报记录`);
    };
    this.loading ??= read().catch((error) => {
      this.loading = undefined;
      throw error;
    });
    return this.loading;
  }

  private takeClassified(error: AppError): void {
    const { type, originalException, extra } = error;
    if (type === 'unknown' || type === 'parse') void this.recordError(originalException ?? error, extra);
  }

  /** The host has nobody to tell but the page. */
  private async watchHost(): Promise<void> {
    for (;;) {
      try {
        return await host.faults.watch({ onFault: (fault) => this.recordPlatformError(fault) });
      } catch {
        await new Promise((resolve) => setTimeout(resolve, 1000));
      }
    }
  }
}
