import { isSecretName, LogService } from './log_service';

const longestText = 8_000;
const deepest = 6;

/** What follows a "?" behind a path, up to where an address can end. */
const query = /(?<=\/[^\s?#"'()<>]*)\?[^\s"'()<>]+/g;

/**
 * A text as it may be stored or sent: without credentials, phone numbers and what addresses ask for, and of a
 * length that anyone would read.
 */
export function redactText(text: string): string {
  // Half a phone number at the cut would no longer look like one.
  const short = text.length > longestText ? `${text.slice(0, longestText).replace(/\d{1,10}$/, '')}…` : text;
  return LogService.sanitize(short.replace(query, '?<redacted-query>'));
}

/** The same for whatever callers hand over, as plain data that JSON can hold. */
export function redact(value: unknown, depth = 0): unknown {
  if (typeof value === 'string') return redactText(value);
  if (typeof value === 'number') return /^1[3-9]\d{9}$/.test(String(value)) ? '<redacted-phone>' : value;
  if (value === null || value === undefined || typeof value === 'boolean') return value ?? null;
  if (typeof value !== 'object') return redactText(String(value));
  if (depth === deepest) return '…';
  if (Array.isArray(value)) return value.map((one) => redact(one, depth + 1));
  const isPlain = [Object.prototype, null].includes(Object.getPrototypeOf(value));
  if (!isPlain) return redactText(String(value));
  return Object.fromEntries(
    Object.entries(value).map(([name, one]) => [
      name,
      isSecretName(name) && one != null ? '<redacted>' : redact(one, depth + 1),
    ]),
  );
}
