/*
 * Fetches what the AI service offers and turns its raw answers into domain values. Most methods
 * await one API call and hand the answer to resultOf, which checks the code and runs a reader over
 * the data, so a refusal or a reader that throws comes back as a failed DomainResult. The access
 * and detail lookups give undefined for a refusal instead. A call that itself rejects is not
 * caught here, because it is awaited before resultOf runs. Nothing is kept between calls.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { AIAPI } from '@/core/services/api/api_ai';
import { rowsOf } from '@/core/utils/rows_of';
import { type ApiAnswer, listUnder } from '@/domain/api_answer';
import { DomainResult } from '@/domain/domain_result';
import {
  type AIAccessInfoBundle,
  AIMessage,
  AIMonthCardPlan,
  AIOption,
  AIRole,
  type AIRoleTalks,
  AISession,
  accessOf,
  roleTalksOf,
} from '@/domain/models/companion';
import { anyText, isObject, objectsIn } from '@/domain/parse';

interface RolePage {
  readonly roles: AIRole[];
  readonly hasMore: boolean;
}

/** Lists stand under `list`, or are the data itself. */
const listIn = (data: unknown): unknown => (isObject(data) ? listUnder(data, 'list') : data);

/**
 * The reader runs inside the try, so it may throw on data it cannot use; the caller then gets a
 * failure with the reason and no rejected promise.
 */
function resultOf<T>({ code, error, data }: ApiAnswer, read: (data: unknown) => T): DomainResult<T> {
  if (code !== 1) return DomainResult.failure(anyText(error));
  try {
    return DomainResult.success(read(data));
  } catch (unreadable) {
    return DomainResult.failure(reasonOf(unreadable));
  }
}

/**
 * Only a literal true in has_more promises another page. Data that is a bare list has no such
 * field and so counts as the last page.
 */
const pageOf = (answer: ApiAnswer): DomainResult<RolePage> =>
  resultOf(answer, (data) => ({
    roles: rowsOf(listIn(data), AIRole.fromJson, '角色'),
    hasMore: isObject(data) && data.has_more === true,
  }));

/** By their group, in the service's order. */
function optionGroups(data: unknown): ReadonlyMap<string, readonly AIOption[]> {
  const groups = new Map<string, AIOption[]>();
  const list = isObject(data) ? data.list : data;
  // Without a list, the object itself may hold the groups: { tone: [a, b], look: 3 } gives one
  // group, tone, and skips look because it is no array.
  if (!Array.isArray(list) && isObject(data)) {
    for (const [type, rows] of Object.entries(data))
      if (Array.isArray(rows)) groups.set(type, rowsOf(rows, AIOption.fromJson, '选项'));
    return groups;
  }
  for (const option of rowsOf(objectsIn(list), AIOption.fromJson, '选项')) {
    // An option without a type has no group to stand in, so it is left out.
    if (option.type === '') continue;
    const group = groups.get(option.type) ?? [];
    groups.set(option.type, [...group, option]);
  }
  return groups;
}

/** The AI companions: who they are, what was said, and who may talk with them. */
export const CompanionRepository = {
  async access(): Promise<AIAccessInfoBundle | undefined> {
    const { code, data } = await AIAPI.accessInfo();
    if (code !== 1) return undefined;
    const plans = rowsOf(data?.plans, AIMonthCardPlan.fromJson, '月卡');
    // The second request is made only when the first answer yields no plans. The access part comes
    // from the first answer in both cases.
    if (plans.length > 0) return { access: accessOf(data?.access), plans };
    const { data: more } = await AIAPI.monthCardPlanList();
    return { access: accessOf(data?.access), plans: rowsOf(more?.list, AIMonthCardPlan.fromJson, '月卡') };
  },

  plaza: async (lastId?: number, tag?: string, relationship?: string) =>
    pageOf(await AIAPI.plazaList(lastId, tag, relationship)),

  collected: async (lastId?: number) => pageOf(await AIAPI.collectList(lastId)),

  own: async () => pageOf(await AIAPI.roleList()),

  async detail(roleId: number): Promise<AIRole | undefined> {
    const { code, data } = await AIAPI.plazaDetail(roleId);
    if (code !== 1 || !isObject(data)) return undefined;
    // The role may stand under its own key or be the data itself.
    return AIRole.fromJson('role' in data ? data.role : data);
  },

  options: async () => resultOf(await AIAPI.optionList(), optionGroups),

  sessions: async (roleId: number) =>
    resultOf(await AIAPI.sessionList(roleId), (data) => rowsOf(listIn(data), AISession.fromJson, '会话')),

  /** Everybody whom the person has talked with, the latest talk first. */
  talks: async () =>
    resultOf(await AIAPI.sessionList(), (data): AIRoleTalks[] => {
      const talks = rowsOf(listIn(data), roleTalksOf, '会话').filter((one) => one !== undefined);
      // Only the first session of each entry is compared, so the order relies on roleTalksOf
      // putting the newest first and giving no entry with an empty list. The entries without a
      // value must be gone before this line, since it reads into each one.
      return talks.sort((a, b) => b.sessions[0]!.create_time - a.sessions[0]!.create_time);
    }),

  messages: async (roleId: number, sessionId: string, page: number) =>
    resultOf(await AIAPI.chatHistory(roleId, sessionId, page), (data) =>
      rowsOf(listIn(data), AIMessage.fromJson, '消息'),
    ),
};
