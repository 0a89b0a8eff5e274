import type { CacheOptions } from '@/core/reserved/http_cache_manager';
import { type FailureKind, PlatformFailure } from '@/platform/contract/failure';
import type { HttpOptions, HttpReply, HttpRequest } from '@/platform/contract/http';
import type { MissionName } from '@/platform/contract/missions';

export interface NetRequest extends HttpRequest, CacheOptions {
  /** How often it may be sent again after a failure; twice unless said otherwise. */
  maxRetries?: number;
  mission?: MissionName;
}

export type Send = (request: NetRequest, options?: HttpOptions) => Promise<HttpReply>;

/** Stands between the caller and the network. */
export type Interceptor = (request: NetRequest, next: Send, options?: HttpOptions) => Promise<HttpReply>;

/** A request without a reply, or with one whose status is no success. */
export class RequestFailure extends PlatformFailure {
  constructor(
    kind: FailureKind,
    message: string,
    readonly reply?: HttpReply,
    override readonly cause?: unknown,
  ) {
    super(kind, message, reply?.status);
  }
}
