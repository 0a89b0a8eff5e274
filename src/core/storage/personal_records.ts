import { LocalHistoryStore } from '../globals/local_history_store';
import { SessionStore } from '../globals/session_store';
import { FormatUtils } from '../utils/format_utils';
import { HomeSnapshotCacheService } from './home_snapshot_cache_service';
import { LocalStorage } from './local_storage';

/** What is kept on the device and belongs to the person. */
const personal = ['search_history', 'ai_drama.search_history.v1', 'game_history'];

// A guid signs its account in, so it names nothing.
const asideKey = (key: string, guid: string) => `${key}_of_${FormatUtils.generateMD5(guid)}`;

/** Sets the records of the account in use aside, and brings back what the next one left here. */
export async function exchangePersonalRecords(next: string): Promise<void> {
  const { user_guid } = SessionStore.localData;
  if (next === user_guid) return;
  for (const key of personal) {
    const [own, theirs] = await Promise.all([LocalStorage.get(key), LocalStorage.get(asideKey(key, next))]);
    if (own !== null) await LocalStorage.save(asideKey(key, user_guid), own);
    if (theirs === null) await LocalStorage.remove(key);
    else await LocalStorage.save(key, theirs);
  }
  // These can be had again.
  await HomeSnapshotCacheService.clear();
  await LocalHistoryStore.load();
}
