/*
 * Keeps one place per drama for each viewer in local storage, as a JSON list whose order is its
 * age. Both saving and reading wait for the writes before them.
 */
import { BlocObj } from '@/core/state/bloc_obj';
import { LocalKeyValueStorage } from '@/core/storage/local_storage';

/** The oldest first. */
type Places = [dramaId: number, episodeId: number, second: number][];

const mostKept = 300;
const storage = new LocalKeyValueStorage();
const keyOfViewer = () => `ai_drama.places_${BlocObj.user.userId}`;

async function read(key: string): Promise<Places> {
  try {
    const places: unknown = JSON.parse((await storage.getString(key)) ?? '[]');
    // Entries of any other shape are dropped one by one; unreadable JSON counts as an empty list.
    const isPlace = (place: unknown) => Array.isArray(place) && place.length === 3 && place.every(Number.isInteger);
    return Array.isArray(places) ? places.filter(isPlace) : [];
  } catch {
    return [];
  }
}

/**
 * Each save reads the whole list and writes it back, so two at once would lose one of the places.
 * This chain runs them in turn.
 */
let writing: Promise<unknown> = Promise.resolve();

/** The second at which each person left a drama on this device: the service only remembers the episode. */
export const DramaPlaces = {
  async secondOf(dramaId: number, episodeId: number): Promise<number> {
    await writing;
    const places = await read(keyOfViewer());
    return places.find((place) => place[0] === dramaId && place[1] === episodeId)?.[2] ?? 0;
  },

  save(dramaId: number, episodeId: number, second: number): Promise<unknown> {
    // Taken before the wait, so the place goes to whoever was watching at the time of the call.
    const key = keyOfViewer();
    writing = writing.then(async () => {
      const others = (await read(key)).filter((place) => place[0] !== dramaId);
      // The drama moves to the newest end. 12.9 is stored as 12, since read only accepts whole
      // numbers.
      const places: Places = [...others, [dramaId, episodeId, Math.trunc(second)]];
      // With 301 places the first, which is the oldest, falls out.
      await storage.setString(key, JSON.stringify(places.slice(-mostKept)));
    });
    return writing;
  },
};
