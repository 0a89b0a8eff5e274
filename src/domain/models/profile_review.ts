/**
 * A new user name or avatar waits for a review. Some answers carry the review as a `profile_review` object,
 * others as single keys under several names, beside the user's own keys or inside `ext_info`.
 */
import { anyText, isObject, type JsonObject, looseInt } from '../parse';

export type ProfileAuditStatus = 'none' | 'pending' | 'approved' | 'rejected';

/**
 * The keys must be lower case, because the parser lowers a text before it looks it up. A word that
 * is not listed here reads as 'none'.
 */
const words: Record<string, ProfileAuditStatus> = {
  pending: 'pending',
  reviewing: 'pending',
  audit: 'pending',
  auditing: 'pending',
  wait: 'pending',
  waiting: 'pending',
  approved: 'approved',
  pass: 'approved',
  passed: 'approved',
  success: 'approved',
  rejected: 'rejected',
  reject: 'rejected',
  failed: 'rejected',
  fail: 'rejected',
};

function statusParser(numbers: Record<string, ProfileAuditStatus>) {
  // A Map holds just the listed entries, so a word like "constructor" finds nothing, where a plain
  // object would answer with an inherited member.
  const known = new Map(Object.entries({ ...words, ...numbers }));
  return (value: unknown): ProfileAuditStatus => {
    // Numbers and texts meet in one form: 1 and " 1 " both look up "1", and 1.9 loses its fraction
    // first. The text "1.9" keeps it and gives 'none'.
    const word = typeof value === 'number' ? String(looseInt(value)) : anyText(value).trim().toLowerCase();
    return known.get(word) ?? 'none';
  };
}

/** The two sources count differently. */
export const ProfileAuditStatusX = {
  parse: statusParser({ '1': 'pending', '2': 'approved', '3': 'rejected', '-1': 'rejected' }),
};
/**
 * For the `profile_review` object and `profile_review_status`. Here 1 is approved and 2 rejected,
 * while the single keys use 1 for pending and 2 for approved, so swapping the parsers would turn a
 * waiting name into an approved one.
 */
const parseReviewStatus = statusParser({
  '0': 'pending',
  '1': 'approved',
  '2': 'rejected',
  '3': 'rejected',
  '-1': 'rejected',
});

type ReviewItem = 'username' | 'avatar' | 'avatar_pending' | 'avatar_approved';

/**
 * Falls back to an empty object at either level, so callers can read `value` and `status` without
 * a check of their own.
 */
function reviewItem(json: JsonObject, name: ReviewItem): JsonObject {
  const items = json.profile_review;
  const item = isObject(items) ? items[name] : undefined;
  return isObject(item) ? item : {};
}

const reviewValue = (json: JsonObject, name: ReviewItem) => anyText(reviewItem(json, name).value).trim();

function reviewStatus(json: JsonObject, name: ReviewItem): ProfileAuditStatus {
  const status = parseReviewStatus(reviewItem(json, name).status);
  // A value whose status is absent or unknown counts as still waiting; without a value it stays
  // 'none'.
  return status === 'none' && reviewValue(json, name) !== '' ? 'pending' : status;
}

/**
 * Asks for the key alone, so even a null `profile_review` counts and keeps `pendingUsername` and
 * `statusOf` from the single keys.
 */
const hasReview = (json: JsonObject) => 'profile_review' in json;
const isPendingAsWhole = (json: JsonObject) => parseReviewStatus(json.profile_review_status) === 'pending';

/** The first usable value under the keys, in the object itself and then in its `ext_info`. */
function first<T>(json: JsonObject, keys: readonly string[], read: (value: unknown) => T | null): T | null {
  // All keys are tried in the object before `ext_info` is looked at, so the last key outside wins
  // over the first one inside.
  for (const source of [json, json.ext_info]) {
    if (!isObject(source)) continue;
    for (const key of keys) {
      const value = source[key];
      // A null from `read` means "keep looking", not "found nothing".
      const found = value === undefined || value === null ? null : read(value);
      if (found !== null) return found;
    }
  }
  return null;
}

const firstText = (json: JsonObject, keys: readonly string[]) =>
  first(json, keys, (value) => anyText(value) || null) ?? '';

function statusOf(json: JsonObject, name: ReviewItem, keys: readonly string[]): ProfileAuditStatus {
  const status = reviewStatus(json, name);
  // Where the answer carries a review, its 'none' is final.
  if (status !== 'none' || hasReview(json)) return status;
  return (
    first(json, keys, (value) => {
      // An unknown status must not end the search: with `username_audit_status` 0 and
      // `audit_status` 2, the first gives 'none' and the second 'approved'.
      const found = ProfileAuditStatusX.parse(value);
      return found === 'none' ? null : found;
    }) ?? 'none'
  );
}

export function pendingUsername(json: JsonObject): string {
  const value = reviewValue(json, 'username');
  if (value !== '' || hasReview(json)) return value;
  return firstText(json, [
    'pending_username',
    'audit_username',
    'review_username',
    'new_username',
    'nickname_pending',
    'pending_nickname',
  ]);
}

export function pendingAvatar(json: JsonObject): string {
  const value = reviewValue(json, 'avatar_pending') || reviewValue(json, 'avatar');
  if (value !== '') return value;
  // `name` serves as the uploaded picture only beside a review status: with a `profile_review`
  // that status must be pending, without one its key need only be present.
  const uploaded = anyText(json.name).trim();
  if (hasReview(json)) return isPendingAsWhole(json) ? uploaded : '';
  return (
    firstText(json, ['pending_avatar', 'audit_avatar', 'review_avatar', 'new_avatar', 'avatar_pending']) ||
    ('profile_review_status' in json ? uploaded : '')
  );
}

/**
 * Unlike the pending values, the single keys are read here even when the answer carries a review.
 */
export function approvedAvatar(json: JsonObject): string {
  return (
    reviewValue(json, 'avatar_approved') ||
    (reviewStatus(json, 'avatar') === 'approved' ? reviewValue(json, 'avatar') : '') ||
    firstText(json, ['approved_avatar', 'avatar_approved', 'reviewed_avatar'])
  );
}

/**
 * Index 0 is a valid find, since only null sends the search on.
 */
export const systemAvatarIndex = (json: JsonObject) =>
  first(json, ['system_avatar_index', 'system_avatar', 'avatar_index', 'default_avatar_index'], looseInt) ?? -1;

/**
 * The last two keys also stand in the avatar's list, so one shared status can answer for both; the
 * keys of the name itself come first.
 */
export const usernameStatus = (json: JsonObject) =>
  statusOf(json, 'username', [
    'username_audit_status',
    'username_review_status',
    'nickname_audit_status',
    'nickname_review_status',
    'profile_username_status',
    'profile_audit_status',
    'audit_status',
  ]);

export function avatarStatus(json: JsonObject): ProfileAuditStatus {
  // A new picture that waits outranks an older approved one, so this check has to come first.
  if (reviewValue(json, 'avatar_pending') !== '') return 'pending';
  const status = statusOf(json, 'avatar', [
    'avatar_audit_status',
    'avatar_review_status',
    'profile_avatar_status',
    'profile_audit_status',
    'audit_status',
  ]);
  if (status !== 'none') return status;
  // Reached when the avatar has no status of its own. With an empty `profile_review`,
  // `profile_review_status` 0 and a `name`, the avatar is pending.
  if (isPendingAsWhole(json) && pendingAvatar(json) !== '') return 'pending';
  return reviewValue(json, 'avatar_approved') !== '' ? 'approved' : 'none';
}
