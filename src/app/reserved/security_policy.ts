/*
 * Holds the names of sensitive fields and the hosts and scripts that are allowed.
 */
import { settings } from '@/platform/settings';

/** What is secret, and whom the client talks to. */
export class SecurityPolicy {
  readonly sensitiveKeys: readonly string[] = [
    'guid',
    'token',
    'user_guid',
    'user_token',
    'qr_login_signature',
    'password',
    'payment',
    'bank',
    'card',
    'phone',
  ];
  /**
   * The settings are read when the object is made. A set compares whole strings, so a listed host
   * does not cover its subdomains.
   */
  readonly allowedHosts: ReadonlySet<string> = new Set([
    ...settings().discovery.production,
    ...settings().discovery.test,
    'localhost',
    '127.0.0.1',
  ]);
  readonly allowedScripts: ReadonlySet<string> = new Set(['web/vendor/zxing.min.js', 'web/hls.min.js']);
}
