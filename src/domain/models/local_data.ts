import { listOf, type RecordOf, real, record, text, whole } from '../parse';

/** What the device remembers between two starts. Times are in ms. */
export const LocalData = record(
  {
    play_lastdate: whole, // the last counted free play
    played_free: whole, // free plays on that day
    played_videoids: listOf(whole), // and their videos
    theme: text.or('System'), // the choice, as `storedTheme` writes it
    avatar_update: whole, // makes changed avatars load again
    system_avatar_index: whole.or(-1),
    player_volume: real.or(1),
    mode: whole.or(1), // 1 standard, 2 safe, 3 forced
    tid: text, // install channel
    agent: text.or('0'), // referral code
    login_restore_mode: text, // "scan" after signing in by identity card
    qr_login_signature: text, // kept in the secure store; only read here, from before it moved there
    download_lastdate: whole, // the last counted download
    download_count: whole, // downloads on that day
    user_guid: text, // signs the device in
    user_name: text,
  },
  { unwritten: ['qr_login_signature'] },
);
export type LocalData = RecordOf<typeof LocalData>;
