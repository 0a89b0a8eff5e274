import type { JsonObject, Kind } from '@/domain/parse';

interface RecordReader {
  fromJson(json: unknown): unknown;
  empty?: unknown;
}
export type Reader = Kind<unknown> | RecordReader;

/** What stands under the keys of an answer: one value, or a list of which every row must parse. */
export type Shape = Record<string, Reader>;

/** What any answer has sent of each record. */
const sent = new Map<RecordReader, object>();

const isReader = (shape: Shape | Reader): shape is Reader => typeof shape === 'function' || 'fromJson' in shape;

/** Fails for a value that is missing, for one of a wrong type, and for a record whose keys all have other names. */
function read(value: unknown, reader: Reader): unknown {
  if (value === undefined || value === null) throw new TypeError('is missing');
  if (typeof reader === 'function') return reader(value, {});
  const parsed = reader.fromJson(value);
  if (reader.empty) sent.set(reader, { ...sent.get(reader), ...(value as object) });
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

/** Fields that a record reads off the wire and that no answer has sent. */
export function neverSent(): string[] {
  const isRead = ({ fromJson, empty }: RecordReader, key: string) =>
    [1, 'x', true, [{}]].some((value) => {
      try {
        return !isSame(fromJson({ [key]: value }), empty);
      } catch {
        return true;
      }
    });
  return [...sent].flatMap(([reader, values]) =>
    Object.keys(reader.empty as object).filter((key) => !(key in values) && isRead(reader, key)),
  );
}
