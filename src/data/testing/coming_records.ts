/** What the pages for companions, games, tickets and what people do will read, until they bring their own records. */
import { int, record, text, truth } from '@/domain/parse';
import { each } from './read_answer';

/**
 * Gives every named key the same reader, so texts('a', 'b') is { a: text, b: text }, ready to be
 * spread into a record. The result is typed by plain string keys, so the compiler does not notice
 * a misspelt name.
 */
const texts = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, text]));
const ints = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, int]));

export const companionOption = record({ ...ints('id', 'sort_index'), ...texts('type', 'name', 'icon') });
/**
 * The lists go through each, which takes undefined as an empty list but throws for anything else
 * that is no array, and also for a null row inside.
 */
export const companion = record({
  ...ints('id', 'user_id', 'is_public', 'collect_count', 'collect_record_id', 'status', 'create_time', 'update_time'),
  ...texts('avatar', 'nickname', 'gender', 'age', 'relationship', 'appearance', 'personality', 'occupation'),
  ...texts('preference', 'story_background', 'introduction', 'personality_tags', 'option_ids', 'mode'),
  detail_images: each(text),
  is_collected: truth,
  options: each(companionOption),
});
/**
 * The inner literal is spread only to keep the fields that are not numbers on one line; the record
 * gets one flat set of keys.
 */
export const chatAccess = record({
  ...{ has_access: truth, can_start_trial: truth, access_type: text },
  ...ints('trial_started_at', 'free_trial_until', 'month_card_until'),
  ...ints('trial_hours', 'expire_time', 'remaining_seconds'),
});
export const chatPlan = record({ ...ints('id', 'price', 'days', 'status', 'show_index'), ...texts('name') });
const chatSession = record({ ...texts('session_id', 'content', 'role'), create_time: int });
/**
 * The session record is not exported and is read only as a row of this one.
 */
export const chats = record({ ...ints('role_id'), ...texts('role_name', 'role_avatar'), sessions: each(chatSession) });
export const chatMessage = record({
  ...ints('id', 'user_id', 'role_id', 'create_time'),
  ...texts('role', 'content', 'session_id'),
});

const game = record({
  ...ints('id', 'type', 'direction', 'show_index', 'category'),
  ...texts('name', 'description', 'image_url', 'platform_code', 'url'),
});
/**
 * Games are read as rows of their category, each by the record above.
 */
export const gameCategory = record({ ...ints('id'), ...texts('name', 'image_url'), show: truth, games: each(game) });
export const gamePromotion = record({
  ...ints('id', 'jump_type'),
  ...texts('name', 'description', 'image_url', 'image_url_portrait', 'url', 'game_code', 'platform_code'),
});
/**
 * All fields are texts, so the helper's result is the whole shape and needs no spreading.
 */
export const rollMessage = record(texts('title', 'content'));
export const recovery = record(texts('platform_code', 'platform_name', 'status', 'error'));

export const ticket = record({
  ...ints('id', 'category', 'status', 'update_time'),
  ...texts('ticket_no', 'category_name', 'description'),
  has_unread: truth,
});
export const ticketMessage = record({
  ...ints('id', 'ticket_id', 'sender_type', 'message_type', 'create_time'),
  ...texts('content'),
});

export const named = record({ id: int, name: text });
