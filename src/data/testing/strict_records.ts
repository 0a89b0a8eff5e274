/** Games and tickets, whose readers in the client forgive everything: here each value must have its type. */
import { int, record, text, truth } from '@/domain/parse';
import { each } from './read_answer';

/**
 * Builds the repeated part of a shape: ints('id', 'type') is { id: int, type: int }. Keys of other
 * kinds are written beside the spread.
 */
const texts = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, text]));
const ints = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, int]));

/**
 * Not exported, because games are checked only as rows inside a category.
 */
const game = record({
  ...ints('id', 'type', 'direction', 'show_index', 'category'),
  ...texts('name', 'description', 'image_url', 'platform_code', 'url'),
});
/**
 * An absent games list passes as empty, while a null row in it throws.
 */
export const gameCategory = record({ ...ints('id'), ...texts('name', 'image_url'), show: truth, games: each(game) });
export const gamePromotion = record({
  ...ints('id', 'jump_type'),
  ...texts('name', 'description', 'image_url', 'image_url_portrait', 'url', 'game_code', 'platform_code'),
});
export const rollMessage = record(texts('title', 'content'));
export const recovery = record(texts('platform_code', 'platform_name', 'status', 'error'));

/**
 * The unread mark is the one field here that is neither number nor text, so it stands outside the
 * helpers.
 */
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
