import { decodeObject, derived, isObject, listOf, type RecordOf, record, text, unsent, whole } from '../parse';

/** Paths of pictures: a list, the text of one, or a single path. */
function picturesOf(value: unknown): readonly string[] {
  let given = value;
  if (typeof value === 'string') {
    try {
      given = JSON.parse(value);
    } catch {
      given = [value];
    }
    if (typeof given === 'string') given = [given];
  }
  if (!Array.isArray(given)) return [];
  return given.map((path) => String(path ?? '').trim()).filter((path) => path !== '');
}

/** true and nothing else. */
const yes = (value: unknown): boolean => value === true;

/** One thing to choose in the editor of roles. */
export const AIOption = record({
  id: whole,
  type: text,
  name: text,
  icon: text,
  sort_index: whole,
  gender_filter: text.or(null), // the gender under which it is offered
});
export type AIOption = RecordOf<typeof AIOption>;

/** An AI companion. */
export const AIRole = record(
  {
    id: whole,
    avatar: text,
    detail_images: derived((json) => picturesOf(json.detail_images)),
    nickname: text,
    gender: text,
    age: text,
    relationship: text,
    appearance: text,
    personality: text,
    occupation: text,
    preference: text,
    story_background: text,
    introduction: text,
    personality_tags: text, // joined by ","
    is_public: whole,
    collect_count: whole,
    is_collected: yes,
    collect_record_id: whole, // the cursor among the collected ones
    options: listOf(AIOption.fromJson),
  },
  { checked: { user_id: whole, status: whole, option_ids: text, mode: text } },
);
export type AIRole = RecordOf<typeof AIRole>;

/** One conversation with a role, by its latest message. */
export const AISession = record({
  session_id: text,
  content: text,
  role: text,
  create_time: whole, // seconds
});
export type AISession = RecordOf<typeof AISession>;

export const AIMessage = record({
  id: whole, // 0 for what this phone has made
  role: text, // "user" or "assistant"
  content: text,
  isStreaming: unsent<boolean>(false),
});
export type AIMessage = RecordOf<typeof AIMessage>;

export const AIMonthCardPlan = record({
  id: whole,
  name: text,
  description: text,
  price: whole, // fen
  days: whole,
  status: whole,
  show_index: whole,
});
export type AIMonthCardPlan = RecordOf<typeof AIMonthCardPlan>;

/** Whether this person may talk with the companions. Only `has_access` grants it. */
export const AIAccessInfo = record({
  has_access: yes,
  access_type: text.or('none'), // or "free_trial", "month_card"
  can_start_trial: yes,
  trial_started_at: whole,
  free_trial_until: whole,
  month_card_until: whole,
  trial_hours: whole.or(24),
  expire_time: whole, // ms; 0 when there is none
  remaining_seconds: whole,
});
export type AIAccessInfo = RecordOf<typeof AIAccessInfo>;

export interface AIAccessInfoBundle {
  readonly access: AIAccessInfo;
  readonly plans: readonly AIMonthCardPlan[];
}

export const accessOf = (value: unknown): AIAccessInfo => AIAccessInfo.fromJson(isObject(value) ? value : {});

/** The one plan that is offered. One without a price can't be sold. */
export const offeredPlan = (plans: readonly AIMonthCardPlan[]): AIMonthCardPlan | undefined =>
  plans.filter(({ price }) => price > 0).sort((a, b) => b.show_index - a.show_index || b.id - a.id)[0];

/** One role of the list of conversations. */
export interface AIRoleTalks {
  readonly role: AIRole;
  /** The latest first. */
  readonly sessions: readonly AISession[];
}

/** Undefined for a role that nobody has talked with. */
export function roleTalksOf(value: unknown): AIRoleTalks | undefined {
  const json = decodeObject(value);
  const sessions = Array.isArray(json?.sessions) ? json.sessions.map(AISession.fromJson) : [];
  if (!json || sessions.length === 0) return undefined;
  const { role_id, role_name, role_avatar, role_gender, role_is_public } = json;
  const role = AIRole.fromJson({
    id: role_id,
    nickname: role_name,
    avatar: role_avatar,
    gender: role_gender,
    is_public: role_is_public,
  });
  return { role, sessions };
}
