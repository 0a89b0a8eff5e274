import type { ApiAnswer } from '@/domain/api_answer';

interface Reading {
  /** Said where the service gives no reason. */
  failure: string;
  /** Codes other than 1 that mean success here. */
  accepted?: readonly number[];
}

/** What an answer holds. A refusal fails with the service's own words. */
export function dataOf(
  { code, data, error, message, msg }: ApiAnswer<object>,
  { failure, accepted = [] }: Reading,
): Record<string, unknown> {
  if (code === 1 || accepted.includes(code)) return { ...data };
  throw new Error(String(error || msg || message || failure));
}
