import { charactersOf } from '@/domain/characters';

/** What was put into a text, and what stands on both sides of it. The caret follows what was put in. */
export interface Edit {
  before: string;
  put: string;
  after: string;
}

export interface Limits {
  /** In characters as people count them. What is put in loses what has no place, and nothing else does. */
  longest?: number;
  /** For a service that counts otherwise: how many places one such character takes. */
  sizeOf?: (character: string) => number;
  /** What the field makes of it, such as capitals; undefined where it is refused. */
  take?: (edit: Edit, old: string) => Edit | undefined;
}

export const textOf = ({ before, put, after }: Edit): string => before + put + after;

/** For a field that makes something else of each text which is put in. */
export const taking =
  (change: (put: string) => string) =>
  (edit: Edit): Edit => ({ ...edit, put: change(edit.put) });

const isHalf = (text: string, at: number): boolean =>
  /^[\uD800-\uDBFF][\uDC00-\uDFFF]/.test(text.slice(at - 1, at + 1));

/** What was done to `old` to make it `now`, where the caret stands behind what was put in. */
export function editBetween(old: string, now: string, caret: number): Edit {
  let after = 0;
  const behind = Math.min(old.length, now.length - caret);
  while (after < behind && old.at(-1 - after) === now.at(-1 - after)) after++;
  if (isHalf(now, now.length - after)) after--;
  let before = 0;
  const ahead = Math.min(old.length, now.length) - after;
  while (before < ahead && old[before] === now[before]) before++;
  if (isHalf(now, before)) before--;
  return {
    before: now.slice(0, before),
    put: now.slice(before, now.length - after),
    after: now.slice(now.length - after),
  };
}

/** What a field holds after the edit. What it refuses leaves it as it was. */
export function settle(
  old: string,
  edit: Edit,
  { longest, sizeOf = () => 1, take }: Limits,
  parts = charactersOf,
): Edit {
  const taken = take ? take(edit, old) : edit;
  if (!taken) {
    const { before, after } = edit;
    return { before, put: old.slice(before.length, old.length - after.length), after };
  }
  // No text has more characters than letters.
  if (longest === undefined || textOf(taken).length <= longest) return taken;
  const sizes = (text: string) => parts(text).reduce((sum, part) => sum + sizeOf(part), 0);
  let room = longest - sizes(taken.before) - sizes(taken.after);
  let put = '';
  for (const part of parts(taken.put)) {
    room -= sizeOf(part);
    if (room < 0) break;
    put += part;
  }
  return { ...taken, put };
}
