/*
 * Wraps crash reports and batches of metrics in an envelope with schema version and event type,
 * then posts them as JSON. Both go through `postJson`, which resolves the address, passes the text
 * through `hideOwnSecrets` and lets `isAccepted` judge the reply. A failed request comes back as
 * false, not as a rejection.
 */
import { decodeObject, type JsonObject } from '@/domain/parse';
import type { HttpReply } from '@/platform/contract/http';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { appInfo, hideOwnSecrets } from './about_client';
import { localTimestamp } from './local_timestamp';

const schemaVersion = '1.0';
const timeouts = { connect: 5_000, send: 5_000, receive: 8_000 };

/** Posts reports and measurements to the address that the settings name; each operation says whether they arrived. */
export class MonitoringUploadService {
  static readonly instance = new MonitoringUploadService();

  uploadCrashReport(report: JsonObject): Promise<boolean> {
    const body = { schemaVersion, eventType: 'crash_report', crash_report: report };
    return this.postJson('/api/monitoring/crash', body);
  }

  async uploadPerformanceMetrics(metrics: readonly JsonObject[]): Promise<boolean> {
    // An empty batch counts as arrived, without a request.
    if (metrics.length === 0) return true;
    const about = { count: metrics.length, timestamp: localTimestamp() };
    const body = { schemaVersion, eventType: 'performance_metrics', metrics, ...about };
    return this.postJson('/api/monitoring/performance', body);
  }

  private async postJson(path: string, body: JsonObject): Promise<boolean> {
    const url = resolveEndpoint(path, settings().monitoring);
    if (url === undefined) return false;
    const { appVersion, environment } = appInfo();
    const headers = {
      'content-type': 'application/json',
      accept: 'application/json',
      'x-monitoring-schema': schemaVersion,
      'x-app-version': appVersion,
      'x-app-environment': environment,
    };
    try {
      const text = hideOwnSecrets(JSON.stringify(body));
      return isAccepted(await host.http.request({ url, method: 'POST', headers, body: text, timeouts }));
    } catch {
      return false;
    }
  }
}

/** Undefined while the settings name no address. */
export function resolveEndpoint(path: string, base: string): string | undefined {
  const isAddress = (text: string) => URL.canParse(text) && new URL(text).host !== '';
  const [wanted, root] = [path.trim(), base.trim()];
  if (wanted === '') return undefined;
  // A full address wins over the base, which is then not looked at.
  if (isAddress(wanted)) return wanted;
  // The leading slash makes the path count from the root of the host, so a path within the base is
  // left out.
  return isAddress(root) ? new URL(wanted.replace(/^\/?/, '/'), root).href : undefined;
}

export function isAccepted({ status, text }: Pick<HttpReply, 'status' | 'text'>): boolean {
  if (status < 200 || status > 299) return false;
  // `success` outranks `code`: false with code 200 is a refusal. A 2xx reply with neither field,
  // or with no object at all, counts as accepted.
  const { success, code } = decodeObject(text) ?? {};
  if (typeof success === 'boolean') return success;
  return typeof code !== 'number' || [0, 1, 200].includes(code);
}
