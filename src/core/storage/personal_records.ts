import { LocalHistoryStore } from '../globals/local_history_store';
import { SessionStore } from '../globals/session_store';
import { FormatUtils } from '../utils/format_utils';
import { HomeSnapshotCacheService } from './home_snapshot_cache_service';
import { LocalStorage } from './local_storage';

/** What is kept on the device and belongs to the person. */
const personal = ['search_history', 'ai_drama.search_history.v1', 'game_history', 'comment_drafts'];

// A guid signs its account in, so it names nothing.
const asideKey = (key: string, guid: string) => `${key}_of_${FormatUtils.generateMD5(guid)}`;

/**
 * Lets another account in: the records of the present one are set aside, and what the next one left here comes back.
 * When `enter` fails, or the disk is too full for it, everything is as before.
 */
export async function exchangePersonalRecords(next: string, enter: () => Promise<void>): Promise<void> {
  const { user_guid } = SessionStore.localData;
  if (next === user_guid) return enter();
  // All at once: they are written to the disk together.
  const setAside = async (key: string) => {
    const own = await LocalStorage.get(key);
    if (own !== null) await LocalStorage.save(asideKey(key, user_guid), own);
  };
  await Promise.all(personal.map(setAside));
  await enter();
  const bringBack = async (key: string) => {
    const theirs = await LocalStorage.get(asideKey(key, next));
    await (theirs === null ? LocalStorage.remove(key) : LocalStorage.save(key, theirs));
  };
  // The snapshots can be had again.
  await Promise.allSettled([...personal.map(bringBack), HomeSnapshotCacheService.clear()]);
  await LocalHistoryStore.load();
}
