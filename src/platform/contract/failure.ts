/** What went wrong below the client, in words that both sides of the link know. */
export type FailureKind =
  | 'connect_timeout'
  | 'send_timeout'
  | 'receive_timeout'
  | 'bad_certificate'
  | 'bad_response'
  | 'cancelled'
  | 'connection'
  | 'not_found'
  | 'refused'
  | 'link'
  | 'other';

export class PlatformFailure extends Error {
  override readonly name = 'PlatformFailure';

  constructor(
    readonly kind: FailureKind,
    message: string,
    /** The HTTP status behind a `bad_response`. */
    readonly status?: number,
  ) {
    super(message);
  }

  static of(error: unknown): PlatformFailure {
    if (error instanceof PlatformFailure) return error;
    return new PlatformFailure('other', error instanceof Error ? error.message : String(error));
  }
}
