import type { ApiAnswer } from '@/domain/api_answer';

interface Reading {
  /** Said where the service gives no reason. */
  failure: string;
  /** Codes other than 1 that mean success here. */
  accepted?: readonly number[];
  /** The failure that the caller's callers know. */
  fail?: (text: string, code: number) => Error;
}

/** What an answer holds. A refusal fails with the service's own words. Lists are read by `answerPage`. */
export function dataOf(
  { code, data, error, message, msg }: ApiAnswer<object>,
  { failure, accepted = [], fail = (text) => new Error(text) }: Reading,
): Record<string, unknown> {
  if (code === 1 || accepted.includes(code)) return { ...data };
  throw fail(String(error || msg || message || failure), code);
}
