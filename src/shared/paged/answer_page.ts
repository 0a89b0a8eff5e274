import { UserSessionService } from '@/core/services/user_session_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { type Kind, listOf, looseInt } from '@/domain/parse';
import type { PageAnswer } from './paged_list';

/**
 * One page of a `last_id` list out of the service's answer: the rows that stand under `name`, without those that do
 * not parse. A refusal becomes the text that the list shows, and signs out where the service asks for it.
 */
export function answerPage<T>(
  { code, data, error }: ApiAnswer<Record<string, unknown>>,
  name: string,
  parse: (row: unknown) => T,
  failure: string,
): PageAnswer<T, number> {
  if (code !== 1) {
    UserSessionService.loginOut(code);
    return { failure: `${failure}：${error || '未知原因'}` };
  }
  const rows = data?.[name];
  return {
    items: [...listOf(parse as Kind<T>)(Array.isArray(rows) ? rows : [], {})],
    next: looseInt(data?.last_id) ?? undefined,
  };
}
