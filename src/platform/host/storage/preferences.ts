/*
 * Holds named values in memory and writes them all as one JSON file after a change. `readValues`
 * fills the map at the start, `ValueFile` saves it, and the preferences change the map first and
 * then wait for the save, so a resolved `set` is on the disk.
 */
import { PlatformFailure } from '../../contract/failure';
import type { Preferences, PreferenceValue } from '../../contract/storage';
import { copyOf, readKept } from './kept_file';
import { writeWhole } from './write_file';

const isValue = (value: unknown): value is PreferenceValue =>
  typeof value === 'string' ||
  (typeof value === 'number' && Number.isSafeInteger(value)) ||
  (Array.isArray(value) && value.every((one) => typeof one === 'string'));

/** Reads a JSON object of values. */
export const readValues = <T>(place: string, accept: (value: unknown) => value is T): Map<string, T> =>
  readKept(place, (text) => {
    const content: unknown = JSON.parse(text.toString());
    if (content === null || typeof content !== 'object' || Array.isArray(content)) throw new Error('not an object');
    return new Map(Object.entries(content).filter((entry): entry is [string, T] => accept(entry[1])));
  }) ?? new Map();

/** One write at a time; calls that arrive meanwhile share the next one. */
export class ValueFile<T> {
  private writing: Promise<void> | undefined;
  private next: Promise<void> | undefined;

  constructor(
    private readonly place: string,
    readonly values: Map<string, T>,
  ) {}

  save(): Promise<void> {
    if (this.next) return this.next;
    const begin = async () => {
      // This `await` yields even when nothing is being written, so `next` is set before the lines
      // below use it. An earlier failure has already reached its own callers.
      await this.writing?.catch(() => {});
      this.writing = this.next;
      // Cleared right before the values are turned into text: changes up to here are in this
      // write, later ones start another. Three `set` calls made at once thus cost one write.
      this.next = undefined;
      await writeWhole(this.place, JSON.stringify(Object.fromEntries(this.values)), copyOf(this.place));
    };
    this.next = begin();
    return this.next;
  }
}

export function createPreferences(place: string): Preferences {
  const file = new ValueFile(place, readValues(place, isValue));
  return {
    get: async (key) => file.values.get(key) ?? null,
    all: async (prefix = '') => Object.fromEntries([...file.values].filter(([key]) => key.startsWith(prefix))),
    async set(key, value) {
      if (!isValue(value))
        throw new PlatformFailure('other', `Preferences hold texts, integers and lists of texts: ${key}`);
      file.values.set(key, value);
      await file.save();
    },
    async remove(...keys) {
      const removed = keys.filter((key) => file.values.delete(key));
      if (removed.length > 0) await file.save();
    },
  };
}
