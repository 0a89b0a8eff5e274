type Id = string | number;

const names = new WeakMap<object, string>();

const isObject = (record: unknown): record is object => typeof record === 'object' && record !== null;

/** 0 or nothing is no identity. */
export const isIdentity = (id: Id): boolean => id !== 0 && id !== '';

/** The record's id. One without is known by all that it says. */
export function identityOf(record: unknown, id: Id): Id {
  if (isIdentity(id) || !isObject(record)) return id;
  if (!names.has(record)) identify([record], () => id);
  return names.get(record)!;
}

/**
 * Tells the records of one answer apart that have no id: also those that are alike. When the same answer comes again,
 * they are the same records again.
 */
export function identify<T>(records: readonly T[], idOf: (record: T) => Id): readonly T[] {
  const counts = new Map<string, number>();
  for (const record of records) {
    if (isIdentity(idOf(record)) || !isObject(record)) continue;
    const name = JSON.stringify(record);
    const count = (counts.get(name) ?? 0) + 1;
    counts.set(name, count);
    names.set(record, `${count} ${name}`);
  }
  return records;
}

/** Words that name something: a blank one names nothing, and the same one twice is one. */
export const eachName = (names: readonly string[]): string[] =>
  [...new Set(names)].filter((name) => name.trim() !== '');

/** Each record once, the first of those with the same identity. */
export function eachOnce<T>(records: readonly T[], idOf: (record: T) => Id): T[] {
  const seen = new Set<Id>();
  return records.filter((record) => {
    const identity = identityOf(record, idOf(record));
    return !seen.has(identity) && seen.add(identity);
  });
}
