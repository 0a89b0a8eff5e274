import { longestKeyword } from '@/core/services/api/api_ai_drama';
import { LocalKeyValueStorage } from '@/core/storage/local_storage';

const key = 'ai_drama.search_history.v1';
const mostKept = 20;
const storage = new LocalKeyValueStorage();

const isKeyword = (word: string) => word !== '' && [...word].length <= longestKeyword;

async function read(): Promise<string[]> {
  try {
    const words: unknown = JSON.parse((await storage.getString(key)) ?? '[]');
    if (!Array.isArray(words)) return [];
    const texts = words.filter((word) => typeof word === 'string').map((word) => word.trim());
    return [...new Set(texts)].filter(isKeyword).slice(0, mostKept);
  } catch {
    return [];
  }
}

/** One after the other: no word is lost to another that is saved at the same time. */
let last: Promise<unknown> = Promise.resolve();
function queue<T>(step: () => Promise<T>): Promise<T> {
  const result = last.then(step);
  last = result.catch(() => {});
  return result;
}

/** What was searched among the dramas on this device, the newest first. */
export const AiDramaSearchHistory = {
  load: (): Promise<string[]> => queue(read),

  /** Answers the list with the word in front. */
  add: (text: string): Promise<string[]> =>
    queue(async () => {
      const word = text.trim();
      const before = await read();
      if (!isKeyword(word)) return before;
      const words = [word, ...before.filter((one) => one !== word)].slice(0, mostKept);
      await storage.setString(key, JSON.stringify(words));
      return words;
    }),

  clear: (): Promise<boolean> => queue(() => storage.remove(key)),
};
