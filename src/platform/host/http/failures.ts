import { type FailureKind, PlatformFailure } from '../../contract/failure';

const kinds: Record<string, FailureKind> = {
  UND_ERR_CONNECT_TIMEOUT: 'connect_timeout',
  ETIMEDOUT: 'connect_timeout',
  UND_ERR_HEADERS_TIMEOUT: 'receive_timeout',
  UND_ERR_BODY_TIMEOUT: 'receive_timeout',
  UND_ERR_SOCKET: 'connection',
  UND_ERR_RES_CONTENT_LENGTH_MISMATCH: 'connection',
  ECONNREFUSED: 'connection',
  ECONNRESET: 'connection',
  EPIPE: 'connection',
  EHOSTUNREACH: 'connection',
  ENETUNREACH: 'connection',
  ENOTFOUND: 'connection',
  EAI_AGAIN: 'connection',
  ENOENT: 'not_found',
};

/** Puts what the sockets, the TLS layer, the parser or the disk said into the client's words. */
export function classify(error: unknown): PlatformFailure {
  if (error instanceof PlatformFailure) return error;
  const {
    name,
    code = '',
    message = String(error),
    cause,
    errors,
  } = Object(error) as NodeJS.ErrnoException & {
    errors?: unknown[];
  };
  const kind = kinds[code];
  if (kind) return new PlatformFailure(kind, message || code);
  if (/CERT|SELF_SIGNED|UNABLE_TO_(GET|VERIFY)|ALTNAME/.test(code))
    return new PlatformFailure('bad_certificate', message);
  // An address that does not speak TLS, or HTTP.
  if (name === 'HTTPParserError' || code.startsWith('ERR_SSL')) return new PlatformFailure('bad_response', message);
  // A name with several addresses fails once for each.
  if (cause ?? errors?.[0]) return classify(cause ?? errors?.[0]);
  return PlatformFailure.of(error);
}
