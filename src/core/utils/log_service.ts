import { anyText } from '@/domain/parse';

type AppLogLevel = 'debug' | 'info' | 'warning' | 'error';
type AppLogModule = 'app' | 'network' | 'game';

interface LogOptions {
  level?: AppLogLevel;
  module?: AppLogModule;
  error?: unknown;
}

const messageLimit = 240;
const lineLimit = 500;

const secretWords =
  'authorization|cookie|token|request-key|device[_-]?id|guid|password|phone|mobile|qr_login_signature';
const shortSecretWords = 'device|did|tid';

/** Any key that ends in one of these words; "main.js:1:23" is a place in the code and no key. */
const secretKey = String.raw`(?:${secretWords}|${shortSecretWords}|(?<!\.[cm]?[jt])s)`;

/** "requestId" is a name of its own and no "tid". */
const secretName = new RegExp(`(?:${secretWords})$|^(?:${shortSecretWords}|s)$`, 'i');

/** Whether a field of this name holds what nobody else may see. */
export const isSecretName = (name: string): boolean => secretName.test(name);

/** Up to the closing quote, whatever stands between; JSON inside JSON has its quotes escaped. */
const quotedValue = String.raw`(\\*["'])(?:(?!\2)(?:\\[^]|[^\\]))*`;
const plainValue = String.raw`[^,\s&}\]'"]+`;

/**
 * What is taken out of every line, in this order: a credential behind "Bearer" goes before the key rule,
 * which would take the word itself for the value of "Authorization".
 */
const redactions: [RegExp, string][] = [
  [/(Bearer\s+)[A-Za-z0-9._~+/=-]{8,}/gi, '$1<redacted>'],
  [new RegExp(String.raw`(${secretKey}\\*["']?\s*[:=]\s*)(?:${quotedValue}|${plainValue})`, 'gi'), '$1$2<redacted>'],
  [/((?:https?:)?\/\/[^ \n\r\t?#]+(?:\.m3u8|\.ts))\?[^ \n\r\t]+/gi, '$1?<redacted-query>'],
  [/(response-id['"]?\s*[:=]\s*['"]?)[A-Za-z0-9._:-]{12,}/gi, '$1<redacted>'],
  [/\b1[3-9]\d{9}\b/g, '<redacted-phone>'],
  [/\/Users\/[^/]+\//g, '/Users/<user>/'],
];

/** Writes warnings and errors to the console, without secrets and personal data. */
export class LogService {
  static readonly instance = new LogService();
  /** Whoever works on the client, or looks for the reason of a failed test, hears the other levels too. */
  tellsAll = false;

  static sanitize(value: unknown): string {
    const text = value instanceof Error ? String(value) : anyText(value ?? 'null');
    return redactions.reduce((clean, [pattern, replacement]) => clean.replace(pattern, replacement), text);
  }

  debug(message: string): void {
    this.write(message, { level: 'debug' });
  }

  info(message: string, module: AppLogModule = 'app'): void {
    this.write(message, { level: 'info', module });
  }

  warning(message: string, error?: unknown): void {
    this.write(message, { level: 'warning', module: 'network', error });
  }

  error(message: string, error?: unknown, module: AppLogModule = 'app'): void {
    this.write(message, { level: 'error', module, error });
  }

  write(message: string, { level = 'info', module = 'app', error }: LogOptions = {}): void {
    const isQuiet = level === 'debug' || level === 'info';
    if (isQuiet && !this.tellsAll) return;
    const prefix = `[${module.toUpperCase()}][${level.toUpperCase()}]`;
    const clean = LogService.sanitize(message);
    const line = `${prefix} ${clean.length > messageLimit ? `${clean.slice(0, messageLimit)}...` : clean}`;
    const print = isQuiet ? console.debug : level === 'error' ? console.error : console.warn;
    for (let start = 0; start < line.length; start += lineLimit) print(line.slice(start, start + lineLimit));
    if (level === 'error' && error != null) print(`${prefix} error=${LogService.sanitize(error)}`);
  }
}

/** The log call of the whole client; messages begin with their component, "[Network] …". */
export function appLog(message: string): void {
  LogService.instance.info(message);
}
