import type { HttpTimeouts } from '@/platform/contract/http';

type ApiTimeoutProfile = 'core' | 'upload' | 'download';

interface TimeoutPolicy {
  /** Milliseconds. */
  readonly timeouts: HttpTimeouts;
  /** How often a failed request may be sent again. Requests that pay must never be. */
  readonly maxRetries: number;
}

export const timeoutPolicies: Readonly<Record<ApiTimeoutProfile, TimeoutPolicy>> = {
  core: { timeouts: { connect: 5_000, send: 8_000, receive: 10_000, total: 15_000 }, maxRetries: 0 },
  upload: { timeouts: { connect: 15_000, send: 120_000, receive: 120_000 }, maxRetries: 0 },
  download: { timeouts: { connect: 15_000, send: 30_000, receive: 120_000 }, maxRetries: 0 },
};
