import { reasonOf } from '@/core/errors/reason_of';
import { rowsOf } from '@/core/utils/rows_of';
import { type ApiAnswer, listUnder } from '@/domain/api_answer';
import { isObject, looseInt } from '@/domain/parse';
import type { PageAnswer } from './paged_list';

/** What a list says when the service refuses it. */
export const whyNot = (what: string, error: string | undefined): string => `${what}：${error || '未知原因'}`;

interface ReadingOptions {
  /** Codes other than 1 that mean success here. */
  accepted?: readonly number[];
}

/**
 * One page of a `last_id` list out of the service's answer: the rows under `name` that can be read, and where to go
 * on. A refusal, or an answer without content, becomes the text that the list shows.
 */
export function answerPage<T>(
  { code, data, error }: ApiAnswer<Record<string, unknown>>,
  name: string,
  parse: (row: unknown) => T,
  failure: string,
  { accepted = [] }: ReadingOptions = {},
): PageAnswer<T, number> {
  if (code !== 1 && !accepted.includes(code)) return { failure: whyNot(failure, error) };
  try {
    if (!isObject(data)) throw new Error('返回内容异常');
    const rows = listUnder(data, name);
    const items = rowsOf(rows, parse, name);
    // Nothing that can be read is not the same as nothing.
    if (rows.length > 0 && items.length === 0) throw new Error('返回内容异常');
    return { items, next: looseInt(data.last_id) ?? undefined };
  } catch (error) {
    return { failure: whyNot(failure, reasonOf(error)) };
  }
}
