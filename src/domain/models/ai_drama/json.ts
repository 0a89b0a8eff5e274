import { eachName } from '../../identity';
import { isObject, type JsonObject } from '../../parse';

const numeral = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i;

/**
 * Reads the values of AI dramas, whose records have come in several shapes over the years: whatever can be
 * understood is, and nothing fails.
 */
export const AiDramaJson = {
  /** Cuts fractions; also takes numbers that come as texts. */
  toInt(value: unknown, fallback = 0): number {
    const text = typeof value === 'string' ? value.trim() : '';
    const number = typeof value === 'number' ? value : numeral.test(text) ? Number(text) : Number.NaN;
    return Number.isFinite(number) ? Math.trunc(number) + 0 : fallback;
  },

  toStr(value: unknown, fallback = ''): string {
    if (typeof value === 'string') return value;
    return typeof value === 'number' ? String(value) : fallback;
  },

  toBool(value: unknown): boolean {
    if (typeof value === 'string') return ['true', '1'].includes(value.trim().toLowerCase());
    return typeof value === 'number' ? value !== 0 : value === true;
  },

  toMap: (value: unknown): JsonObject | undefined => (isObject(value) ? value : undefined),

  /** A list, also one that stands under "list". */
  listOf(value: unknown): readonly unknown[] {
    const list = isObject(value) ? value.list : value;
    return Array.isArray(list) ? list : [];
  },

  /** The entries that `parse` understands. */
  parseList<T>(value: unknown, parse: (entry: JsonObject) => T | undefined): T[] {
    if (!Array.isArray(value)) return [];
    return value.flatMap((entry) => {
      const item = isObject(entry) ? parse(entry) : undefined;
      return item === undefined ? [] : [item];
    });
  },

  toStrList: (value: unknown): string[] =>
    Array.isArray(value) ? value.map((each) => AiDramaJson.toStr(each)).filter((each) => each !== '') : [],

  /** Tags come as texts or as records with a name. */
  tagNames: (value: unknown): string[] =>
    eachName(AiDramaJson.listOf(value).map((tag) => AiDramaJson.toStr(isObject(tag) ? tag.name : tag))),
};
