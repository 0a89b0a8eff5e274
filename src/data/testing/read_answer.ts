import type { JsonObject, Kind } from '@/domain/parse';

export type Reader = Kind<unknown> | { fromJson(json: unknown): unknown; empty?: unknown };

/** What stands under the keys of an answer: one value, or a list of which every row must parse. */
export type Shape = Record<string, Reader>;

const isReader = (shape: Shape | Reader): shape is Reader => typeof shape === 'function' || 'fromJson' in shape;

/** Fails for a value that is missing, for one of a wrong type, and for a record whose keys all have other names. */
function read(value: unknown, reader: Reader): unknown {
  if (value === undefined || value === null) throw new TypeError('is missing');
  if (typeof reader === 'function') return reader(value, {});
  const parsed = reader.fromJson(value);
  if (reader.empty && isSame(parsed, reader.empty)) throw new TypeError('holds nothing that the record knows');
  return parsed;
}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Rows inside a row. */
export const each =
  (reader: Reader) =>
  (rows: unknown = []): unknown[] => {
    if (!Array.isArray(rows)) throw new TypeError('is no list');
    return rows.map((row) => read(row, reader));
  };

/** Reads everything that the shape names; a list without rows would prove nothing. */
export function readAnswer(values: unknown, shape: Shape | Reader): void {
  if (isReader(shape)) {
    read(values, shape);
    return;
  }
  for (const [key, reader] of Object.entries(shape)) {
    const value = (values as JsonObject)[key];
    try {
      if (!Array.isArray(value)) read(value, reader);
      else if (each(reader)(value).length === 0) throw new TypeError('has no rows');
    } catch (error) {
      throw new Error(`${key}: ${error}`);
    }
  }
}
