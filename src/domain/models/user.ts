import { derived, flag, int, isObject, type JsonObject, type RecordOf, record, text, truth, unsent } from '../parse';
import * as review from './profile_review';

export type { ProfileAuditStatus } from './profile_review';
export { ProfileAuditStatusX } from './profile_review';

/** What a person has published and received. */
export const UserExtInfo = record(
  {
    long_video_count: int,
    short_video_count: int,
    like_count: int,
    follow: int,
    is_follow: unsent(false), // the viewer follows this person
    fans: int,
  },
  { unwritten: ['is_follow'] },
);
export type UserExtInfo = RecordOf<typeof UserExtInfo>;

/** The counters of a person whom the viewer may follow; the mark stands in the object around them. */
export const followedUserExtInfo = (counters: unknown, marks: JsonObject): UserExtInfo =>
  isObject(counters) ? { ...UserExtInfo.fromJson(counters), is_follow: flag(marks.is_follow) } : UserExtInfo.empty;

/** The signed-in account, or any person in a list. Balances are in fen. */
const user = record(
  {
    token: text,
    id: int,
    guid: text,
    phone: text,
    username: text,
    avatar: text,
    pending_username: derived(review.pendingUsername),
    pending_avatar: derived(review.pendingAvatar),
    approved_avatar: derived(review.approvedAvatar),
    system_avatar_index: derived(review.systemAvatarIndex), // -1 for none
    username_audit_status: derived(review.usernameStatus),
    avatar_audit_status: derived(review.avatarStatus),
    vip_time: int, // ms; the end of the membership
    vip_level: int,
    balance: int,
    withdrawable_balance: int,
    locked_balance: int,
    last_update_time: int, // seconds
    ext_info: (value): UserExtInfo => followedUserExtInfo(value, isObject(value) ? value : {}),
    is_loading: unsent(false), // a follow request runs
    payment: text, // the account for withdrawals
    first_pay: truth,
  },
  { checked: { register_time: int }, unwritten: ['is_loading'] },
);
export type User = RecordOf<typeof user>;

export const User = {
  ...user,
  /** The sender of system messages. */
  system: user.of({ username: '系统' }),
};

/** What the account may upload and post. */
export const UserPermission = record(
  {
    is_loaded: unsent(false),
    can_upload_paid_long: int,
    can_upload_paid_short: int,
    can_upload_free_long: int,
    can_upload_free_short: int,
    play_incentive: int, // plays that earn the uploader 1 yuan
    free_to_paid: int,
    share_ratio: int, // percent of a paid video's price that its uploader receives
    can_post: int, // not 0: may publish posts
  },
  { checked: { vip_level: int, agent_ratio: int, agent_user_count: int, is_agent: truth } },
);
export type UserPermission = RecordOf<typeof UserPermission>;

/** One income and the turnover that makes it withdrawable, in fen. */
const auditRecord = record({
  id: int,
  income_amount: int,
  audit_amount: int,
  audited_amount: int,
  status: text.or('pending'),
  create_time: int,
  complete_time: int.or(null),
});
export type AuditRecord = RecordOf<typeof auditRecord>;

export const AuditRecord = {
  ...auditRecord,
  isPending: (entry: AuditRecord) => entry.status === 'pending',
};

/** The person of an answer; fails where the answer names nobody. */
export function readPerson(value: unknown): User {
  const user = User.fromJson(value);
  if (user.id < 1) throw new TypeError('the answer names nobody');
  return user;
}
