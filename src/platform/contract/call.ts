/** Every call across the link may be cancelled; its callbacks are called in order, before it ends. */
export interface CallOptions {
  signal?: AbortSignal;
}
