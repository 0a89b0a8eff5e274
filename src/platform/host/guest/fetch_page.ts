import http, { type IncomingHttpHeaders, type IncomingMessage } from 'node:http';
import https from 'node:https';
import { isIP } from 'node:net';
import { isThisComputer, lookupElsewhere } from './own_addresses';

/** A foreign site that one guest address leads to. */
export interface Site {
  origin: string;
  userAgent: string;
  /** The client's own service, which may run on this computer. */
  trusted: boolean;
}

const replyLimit = 30_000;

// They belong to one connection, or speak of the guest's address instead of the site's.
const leftOut =
  /^(host|via|connection|keep-alive|proxy-.*|te|trailer|transfer-encoding|upgrade-insecure-requests|sec-.*|priority)$/;

function siteHeaders(headers: IncomingHttpHeaders, site: Site, guest: string): Record<string, string | string[]> {
  const result: Record<string, string | string[]> = {};
  for (const [name, value] of Object.entries(headers)) {
    if (value === undefined || leftOut.test(name)) continue;
    result[name] = typeof value === 'string' ? value.replace(guest, site.origin) : value;
  }
  if (site.userAgent) result['user-agent'] = site.userAgent;
  // A frame's first page names the client as the one that led to it.
  if (!String(result.referer ?? '').startsWith(site.origin)) delete result.referer;
  return result;
}

/** Where a path of the guest's address lies on its site. A path can never name another host than the site's. */
export function placeOn(site: Site, path = '/'): URL {
  const target = new URL(path.startsWith('/') ? site.origin + path : path, site.origin);
  if (target.origin !== site.origin) throw blocked(`${path} does not lie on ${site.origin}`);
  return target;
}

const blocked = (message: string) => Object.assign(new Error(message), { code: 'EBLOCKED' });

/** Opens a request to the site in place of the guest's own. */
export function requestFrom(site: Site, incoming: IncomingMessage, more: Record<string, string> = {}) {
  const target = placeOn(site, incoming.url);
  const name = target.hostname.replace(/^\[|\]$/g, '');
  if (!site.trusted && isIP(name) && isThisComputer(name)) throw blocked(`${name} is this computer`);
  return (target.protocol === 'https:' ? https : http).request(target, {
    method: incoming.method,
    headers: {
      ...siteHeaders(incoming.headers, site, `http://${incoming.headers.host}`),
      ...more,
      // The service's door for its keepers stays closed to embedded pages, which cannot take this line away.
      ...(site.trusted && { via: '1.1 lumacast' }),
    },
    lookup: site.trusted ? undefined : lookupElsewhere,
    timeout: replyLimit,
  });
}

/** Resolves with the head of the site's answer. */
export function fetchPage(
  site: Site,
  incoming: IncomingMessage,
  more?: Record<string, string>,
): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    const request = requestFrom(site, incoming, more);
    request.on('response', (reply) => {
      // What streams may pause as long as it likes.
      request.setTimeout(0);
      resolve(reply);
    });
    request.on('error', reject);
    request.on('timeout', () => request.destroy(Object.assign(new Error('No answer'), { code: 'ETIMEDOUT' })));
    incoming.on('close', () => !incoming.complete && request.destroy());
    incoming.pipe(request);
  });
}

const errors: Record<string, string> = {
  EBLOCKED: 'ERR_BLOCKED_BY_CLIENT',
  ECONNREFUSED: 'ERR_CONNECTION_REFUSED',
  ECONNRESET: 'ERR_CONNECTION_RESET',
  ENOTFOUND: 'ERR_NAME_NOT_RESOLVED',
  EAI_AGAIN: 'ERR_NAME_NOT_RESOLVED',
  ETIMEDOUT: 'ERR_CONNECTION_TIMED_OUT',
  EHOSTUNREACH: 'ERR_ADDRESS_UNREACHABLE',
  ENETUNREACH: 'ERR_INTERNET_DISCONNECTED',
  CERT_HAS_EXPIRED: 'ERR_CERT_DATE_INVALID',
  ERR_TLS_CERT_ALTNAME_INVALID: 'ERR_CERT_COMMON_NAME_INVALID',
};

/** The browser engine's name for what went wrong. */
export function errorName(error: unknown): string {
  const code = String((error as NodeJS.ErrnoException).code ?? '');
  return errors[code] ?? (/CERT|SIGNATURE|ISSUER/.test(code) ? 'ERR_CERT_AUTHORITY_INVALID' : 'ERR_FAILED');
}
