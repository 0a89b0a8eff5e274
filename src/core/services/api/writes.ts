/*
 * Links the path of a call to the kinds of data it changes, and hands this to the shared `changes`
 * state at two moments. `expectWrite` passes on the promise of the answer when a call leaves;
 * `tellWrite` passes on the kinds from the table once the call may have worked. A path that is not
 * in the table has no effect in either function, so callers need not sort their calls first.
 */
import { changes, type Matter } from '@/core/state/changes';

/**
 * What each call changes for its person, if anything that they see. Whatever shows something of it is renewed by itself.
 */
export const writes = {
  '/ad/report': [],
  '/ai/chat': ['talks'],
  '/ai/open_month_card': ['money', 'companions'],
  '/ai/role_collect': ['companions'],
  '/ai/role_delete': ['companions', 'talks'],
  '/ai/role_save': ['companions', 'talks'],
  '/ai/session_delete': ['talks'],
  '/ai/start_trial': ['companions'],
  '/ai_drama/buy': ['money', 'purchases'],
  '/ai_drama/comment/add': ['comments'],
  '/ai_drama/favorite': ['favourites'],
  '/ai_drama/like': ['likes'],
  '/ai_drama/my/history_remove': ['history'],
  '/ai_drama/play': ['history'],
  '/ai_drama/unfavorite': ['favourites'],
  '/ai_drama/unlike': ['likes'],
  '/bug_report': [],
  '/comment/add': ['comments'],
  '/community/add': ['works', 'money'],
  '/community/buy': ['money', 'purchases'],
  '/community/comment_add': ['comments'],
  '/community/like': ['likes'],
  '/community/reward': ['money', 'comments'],
  '/community/unlike': ['likes'],
  '/favorites/add': ['favourites'],
  '/favorites/remove': ['favourites'],
  '/follow/add': ['follows'],
  '/follow/remove': ['follows'],
  '/game/balance_transfer_to_game': ['money'],
  '/game/game_transfer_all_to_balance': ['money'],
  '/game/game_transfer_to_balance': ['money'],
  '/gift/use': ['membership', 'money'],
  '/history/add': ['history'],
  '/history/remove': ['history'],
  '/im/ticket_chat_send': ['tickets'],
  '/im/ticket_submit': ['tickets'],
  '/like/add': ['likes'],
  '/like/remove': ['likes'],
  '/message/clear_all': ['messages'],
  '/message/read_all': [],
  '/order/create': ['orders'],
  '/order/open_vip': ['money', 'membership'],
  '/user/binding_phone': ['profile'],
  '/user/login': [],
  '/user/modify_password': [],
  '/user/set_payment': ['profile'],
  '/user/update_avatar': ['profile'],
  '/user/user_modify': ['profile'],
  '/user/verify_code': [],
  '/user/withdrawal2': ['money'],
  '/video/add': ['works'],
  '/video/buy': ['money', 'purchases'],
} as const satisfies Record<string, readonly Matter[]>;
/**
 * Follows the keys of the table: `as const satisfies` checks each list against `Matter` yet keeps
 * the literal paths, so a new entry extends this type by itself.
 */
export type Write = keyof typeof writes;

/** Called for every call as it leaves. */
export function expectWrite(path: string, answer: Promise<unknown>): void {
  // The path must match a key exactly, and inherited names such as "constructor" do not count. A
  // path with an empty list is still expected.
  if (Object.hasOwn(writes, path)) changes.expect(answer);
}

/** Called for every call that was not refused: one whose answer was lost may have worked. */
export function tellWrite(path: string): void {
  // The cast holds only because of the check before it.
  if (Object.hasOwn(writes, path)) changes.tell(writes[path as Write]);
}
