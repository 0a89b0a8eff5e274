import { isRecord } from './body';

/** What other services send: sentences for names, file names for titles, addresses in texts. */
const endings = ['和没有人会觉得奇怪的二十四个字的长名字', 'VID_20270103_134512_Stadium_Full_Recording_final'];
const more =
  '后来又去了一次，把路上的事都记了下来：https://example.org/travels/2027/01/03/a-long-address-without-a-blank';

const longestName = 30;
/** Codes, addresses and types have none. */
const isForPeople = (text: string): boolean => /\p{Script=Han}/u.test(text);

function longer(text: string): string {
  if (!isForPeople(text) || [...endings, more].some((ending) => text.endsWith(ending))) return text;
  if (text.length > longestName) return `${text}${more}`;
  return `${text}${endings[text.charCodeAt(0) % endings.length]}`;
}

/** Sums in fen and counters, by the ends of their names; neither what a list has nor what things are called by. */
const sums: [name: RegExp, value: number][] = [
  [/(price|fee|coin)$/, 1_234_567],
  [/(balance|money|amount|income)$/, 123_456_789],
  [/(played|play|fans|follow|like|favorite|heat|score|view|comment|share)(s|_count|_num)?$/, 98_765_432],
];

function larger(value: number, key: string): number {
  const isMark = /^is_|episode|page/.test(key);
  const sum = !isMark && value > 0 ? sums.find(([name]) => name.test(key))?.[1] : undefined;
  return Math.max(value, sum ?? 0);
}

const idOf = (row: unknown): string | undefined =>
  isRecord(row) ? Object.keys(row).find((key) => /^id$/i.test(key) && Number.isInteger(row[key])) : undefined;
/** Rows that exist only here have the ids of others, so much higher. */
const apart = 1_000_000_000;
const most = 24;

function moreRows(rows: unknown[]): unknown[] {
  const key = idOf(rows[0]);
  if (!key || rows.length < 2 || rows.length >= most) return rows;
  return Array.from({ length: most }, (_, at) => {
    const row = rows[at % rows.length] as Record<string, unknown>;
    return { ...row, [key]: (row[key] as number) + Math.floor(at / rows.length) * apart };
  });
}

/** An answer with longer texts, larger sums and, outside of other rows, more rows. */
export function stretched(value: unknown, key = '', isInRow = false): unknown {
  if (typeof value === 'string') return longer(value);
  if (typeof value === 'number') return larger(value, key);
  if (Array.isArray(value)) return (isInRow ? value : moreRows(value)).map((one) => stretched(one, key, true));
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, stretched(one, name, isInRow)]));
}

/** What the service had said before: the client asks with what it was told. */
export function shrunk(value: unknown, key = ''): unknown {
  if (typeof value === 'string') return [...endings, more].reduce((text, ending) => text.replaceAll(ending, ''), value);
  if (typeof value === 'number') return /id$/i.test(key) ? value % apart : value;
  if (Array.isArray(value)) return value.map((one) => shrunk(one, key));
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, shrunk(one, name)]));
}
