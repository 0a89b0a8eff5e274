/*
 * Defines a crash report and turns it into JSON and back. Reading takes one of each doubled value
 * and skips those that writing derives from extra, because extra is stored as a whole and yields
 * them again. A report therefore keeps its content over a restart.
 */
import { anyText, isObject, type JsonObject, looseObject } from '@/domain/parse';
import { localTimestamp } from './local_timestamp';

const severities = ['fatal', 'error', 'warning', 'info'] as const;
export type CrashSeverity = (typeof severities)[number];

/** What went wrong, where, and what had happened before. */
export interface CrashReport {
  readonly id: string;
  readonly severity: CrashSeverity;
  readonly message: string;
  readonly stackTrace: string | undefined;
  /** Milliseconds since the epoch. */
  readonly time: number;
  readonly deviceInfo: JsonObject;
  readonly appInfo: JsonObject;
  /**
   * May carry eventType, exceptionType, runtime and context, which writing also lifts to the top
   * level.
   */
  readonly extra: JsonObject | undefined;
  /** The oldest first. */
  readonly breadcrumbs: readonly string[];
}

/** The form in which a report is stored and sent; some values stand in it twice, for readers of either name. */
export function crashReportToJson(report: CrashReport): JsonObject {
  // A missing stack becomes null, because JSON would drop an undefined field.
  const { id, severity, message, stackTrace = null, time, deviceInfo, appInfo, extra, breadcrumbs } = report;
  return {
    schemaVersion: '1.0',
    id,
    eventId: id,
    eventType: extra?.eventType ?? severity,
    severity,
    message,
    exceptionType: extra?.exceptionType ?? null,
    stackTrace,
    timestamp: localTimestamp(time),
    app: appInfo,
    device: deviceInfo,
    runtime: extra?.runtime ?? null,
    context: extra?.context ?? null,
    deviceInfo,
    appInfo,
    extra: extra ?? null,
    breadcrumbs,
  };
}

export function crashReportFromJson(json: JsonObject): CrashReport {
  // Text that is no date gives NaN; the time of reading then takes its place, so that the report
  // can be written again.
  const time = Date.parse(anyText(json.timestamp));
  return {
    id: anyText(json.id),
    severity: severities.find((one) => one === json.severity) ?? 'error',
    message: anyText(json.message),
    stackTrace: json.stackTrace == null ? undefined : anyText(json.stackTrace),
    time: Number.isNaN(time) ? Date.now() : time,
    deviceInfo: looseObject(json.deviceInfo),
    appInfo: looseObject(json.appInfo),
    extra: isObject(json.extra) ? json.extra : undefined,
    breadcrumbs: Array.isArray(json.breadcrumbs) ? json.breadcrumbs.map(anyText) : [],
  };
}
