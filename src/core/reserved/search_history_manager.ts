/*
 * Keeps the searched keywords in memory and writes the whole list to the persistent cache after
 * each edit. All edits pass through `change`, which first waits for one shared load, so an early
 * edit builds on the stored keywords.
 */
import { LocalPersistenceService } from './local_persistence_service';

const key = 'search_history';
const most = 20;

let keywords: readonly string[] = [];
let loading: Promise<void> | undefined;

/** The keywords that were searched on this device, newest first. The screens show a history of their own. */
export const SearchHistoryManager = {
  async addHistory(keyword: string): Promise<void> {
    const added = keyword.trim();
    // A repeated keyword moves to the front; a new one on top of 20 drops the oldest.
    if (added !== '') await change((all) => [added, ...all.filter((one) => one !== added)].slice(0, most));
  },

  removeHistory: (keyword: string): Promise<void> => change((all) => all.filter((one) => one !== keyword.trim())),

  async clearHistory(): Promise<void> {
    await change(() => []);
    // `change` has just stored an empty list under this key.
    await LocalPersistenceService.instance.remove(key);
  },
};

async function load(): Promise<void> {
  const stored = await LocalPersistenceService.instance.get(key);
  if (Array.isArray(stored)) keywords = stored.filter((one) => typeof one === 'string');
}

async function change(edit: (all: readonly string[]) => readonly string[]): Promise<void> {
  loading ??= load();
  await loading;
  keywords = edit(keywords);
  await LocalPersistenceService.instance.set(key, keywords);
}
