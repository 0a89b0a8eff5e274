/**
 * The words in which records say what they expect of the service's JSON.
 *
 * A field's kind reads one value. A missing or null value takes the default, a value of another
 * type fails with the key's name, and the caller decides whether to skip the row or fail the page.
 */
export type JsonObject = { readonly [key: string]: unknown };

/** Reads the value under a key; derived fields look at the whole object. */
export type Kind<T> = (value: unknown, json: JsonObject) => T;

interface KindWithDefault<T> extends Kind<T> {
  /** The same kind with another default. */
  or<D>(missing: D): Kind<T | D>;
}

/** A present value of the wrong type. It names the key and never the value, which may be private. */
export class RecordError extends TypeError {
  override readonly name = 'RecordError';

  constructor(
    readonly expected: string,
    readonly found: string,
    readonly key = '',
  ) {
    super(`${key === '' ? 'The value' : `"${key}"`} must be ${expected}, not ${found}`);
  }

  static of(expected: string, value: unknown): RecordError {
    if (value === undefined) return new RecordError(expected, 'missing');
    const type = value === null ? 'null' : Array.isArray(value) ? 'a list' : `a ${typeof value}`;
    return new RecordError(expected, type.replace('a object', 'an object'));
  }

  under(key: string): RecordError {
    return new RecordError(this.expected, this.found, this.key === '' ? key : `${key}.${this.key}`);
  }
}

export function optional<T, D>(kind: Kind<T>, missing: D): Kind<T | D> {
  return (value, json) => (value === undefined || value === null ? missing : kind(value, json));
}

/** `read` answers undefined for a value of the wrong type. */
function strict<T>(expected: string, read: (value: unknown) => T | undefined, missing: T): KindWithDefault<T> {
  const kind: Kind<T> = (value) => {
    const found = read(value);
    if (found === undefined) throw RecordError.of(expected, value);
    return found;
  };
  return Object.assign(optional(kind, missing), { or: <D>(other: D) => optional(kind, other) });
}

/** A whole number. */
export const int = strict('a whole number', (value) => (Number.isInteger(value) ? (value as number) : undefined), 0);

/** Any number, as it is. */
export const real = strict('a number', (value) => (typeof value === 'number' ? value : undefined), 0);

/** Any number; its fraction falls away. */
export const whole = strict('a number', (value) => (typeof value === 'number' ? truncate(value) : undefined), 0);

export const text = strict('a text', (value) => (typeof value === 'string' ? value : undefined), '');

/** true or false. */
export const truth = strict('true or false', (value) => (typeof value === 'boolean' ? value : undefined), false);

/** What the viewer did (liked, bought …): the number 1 says yes, anything else no. */
export const flag = (value: unknown): boolean => value === 1;

/** Any value in its text form. */
export const anyText = (value: unknown): string =>
  value === undefined || value === null ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value);

/** A whole number, also when it comes as a text; 0 for anything else. */
export const intText = (value: unknown): number => parseInteger(anyText(value)) ?? 0;

/** A number without its fraction, or a text that is a whole number; null for anything else. */
export const looseInt = (value: unknown): number | null =>
  typeof value === 'number' ? truncate(value) : parseInteger(anyText(value));

/** A list without the elements that do not parse; what is no list is empty. */
export const listOf =
  <T>(kind: Kind<T>): Kind<readonly T[]> =>
  (value) =>
    parseList(value, kind);

/** A nested record; what is no object gives its empty form. */
export const object =
  <T>(nested: RecordType<T>): Kind<T> =>
  (value) =>
    isObject(value) ? nested.fromJson(value) : nested.empty;

/** A field made of other keys. */
export const derived =
  <T>(read: (json: JsonObject) => T): Kind<T> =>
  (_, json) =>
    read(json);

/** A field that the service does not send; the client sets it. */
export const unsent =
  <T>(value: T): Kind<T> =>
  () =>
    value;

/** The rows of an answer that parse. One malformed row never costs the others. */
export function parseList<T>(value: unknown, kind: Kind<T>, onSkipped?: (reason: RecordError) => void): T[] {
  if (!Array.isArray(value)) return [];
  const rows: T[] = [];
  for (const element of value) {
    if (element === null) continue;
    try {
      rows.push(kind(element, {}));
    } catch (error) {
      if (!(error instanceof RecordError)) throw error;
      onSkipped?.(error);
    }
  }
  return rows;
}

interface RecordType<T> {
  fromJson(json: unknown): T;
  toJson(record: T): Record<string, unknown>;
  /** Every field at its default. */
  readonly empty: T;
  /** The empty record with these values. */
  of(values: Partial<T>): T;
}

export type RecordOf<R> = R extends RecordType<infer T> ? T : never;

type Fields = Record<string, Kind<unknown>>;
type Values<F extends Fields> = { readonly [K in keyof F]: ReturnType<F[K]> };

interface RecordOptions<F extends Fields> {
  /** Keys that must have the right type although the client has no use for them. */
  checked?: Fields;
  /** Fields that `toJson` leaves out. */
  unwritten?: readonly (keyof F)[];
}

export function record<F extends Fields>(fields: F, options: RecordOptions<F> = {}): RecordType<Values<F>> {
  const kinds = Object.entries(fields);
  const checked = Object.entries(options.checked ?? {});
  const written = Object.keys(fields).filter((key) => !options.unwritten?.includes(key));

  const fromJson = (value: unknown): Values<F> => {
    const json = anObject(value);
    const result: Record<string, unknown> = {};
    let current = '';
    try {
      for (const [key, kind] of kinds) {
        current = key;
        result[key] = kind(json[key], json);
      }
      for (const [key, kind] of checked) {
        current = key;
        kind(json[key], json);
      }
    } catch (error) {
      throw error instanceof RecordError ? error.under(current) : error;
    }
    return result as Values<F>;
  };

  const empty = fromJson({});
  return {
    fromJson,
    toJson: (value) => Object.fromEntries(written.map((key) => [key, value[key]])),
    empty,
    of: (values) => ({ ...empty, ...values }),
  };
}

export function isObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** What a record is made of; nothing else is one. */
export function anObject(value: unknown): JsonObject {
  if (!isObject(value)) throw RecordError.of('an object', value);
  return value;
}

/** The objects of a list; whatever else stands in it, or is no list, is left out. */
export const objectsIn = (value: unknown): JsonObject[] => (Array.isArray(value) ? value.filter(isObject) : []);

/** An object, or the JSON text of one; null for anything else. */
export function decodeObject(value: unknown): JsonObject | null {
  try {
    const decoded: unknown = typeof value === 'string' ? JSON.parse(value) : value;
    return isObject(decoded) ? decoded : null;
  } catch {
    return null;
  }
}

export const looseObject = (value: unknown): JsonObject => decodeObject(value) ?? {};

export function parseInteger(digits: string): number | null {
  return /^\s*[+-]?\d+\s*$/.test(digits) ? Number(digits) : null;
}

/** Adding 0 turns -0 into 0. */
const truncate = (value: number) => Math.trunc(value) + 0;
