/** Makes an empty one of a class whose instances people can add to the world. */
type Maker = () => object;
type Entries = readonly (readonly [key: unknown, value: unknown])[];

/** A value as text: a plain one, or an object by its place in the seeded world or its number among the new ones. */
type Word = null | boolean | number | string | { at: string } | { no: number } | { bytes: string } | { none: true };

interface Change {
  place: string;
  /** Lists: where elements were taken out, and how many. */
  cut?: [at: number, count: number];
  drop?: Word[];
  set: [Word, Word][];
}

interface Made {
  kind: string;
  set: [Word, Word][];
}

interface Written {
  changes: Change[];
  made: Made[];
}

const isReference = (value: unknown): value is object =>
  (typeof value === 'object' && value !== null && !(value instanceof Uint8Array)) || typeof value === 'function';

/** What an object holds, one level deep. */
function entriesOf(object: object): Entries {
  if (object instanceof Map) return [...object];
  if (object instanceof Set) return [...object].map((each) => [each, each]);
  return typeof object === 'function' ? [] : Object.entries(object);
}

/** Looks only, so that a world in which little happens is soon gone through. */
function isAsBefore(object: object, entries: Entries): boolean {
  if (object instanceof Map)
    return object.size === entries.length && entries.every(([key, value]) => Object.is(object.get(key), value));
  if (object instanceof Set) return object.size === entries.length && entries.every(([key]) => object.has(key));
  const fields = object as Record<string, unknown>;
  let count = 0;
  for (const _ in fields) count += 1;
  return count === entries.length && entries.every(([key, value]) => Object.is(fields[key as string], value));
}

function put(object: object, [key, value]: readonly [unknown, unknown]): void {
  if (object instanceof Map) {
    // Back at the end, as it was when it was set.
    object.delete(key);
    object.set(key, value);
  } else if (object instanceof Set) object.add(value);
  // What has become a getter since can't be set, and needs no value of its own.
  else Reflect.set(object, String(key), value);
}

const isPlain = (value: unknown): value is Record<string, unknown> =>
  isReference(value) && Object.getPrototypeOf(value) === Object.prototype;

/** Gives an object the fields that it lacks, since they are newer than it. */
function complete(object: object, fresh: object): void {
  const fields = object as Record<string, unknown>;
  for (const [key, value] of Object.entries(fresh)) {
    if (!Object.hasOwn(object, key)) Reflect.set(object, key, value);
    else if (isPlain(value) && isPlain(fields[key])) complete(fields[key], value);
  }
}

/**
 * Tells what has changed in a world since it was seeded, and does the same to another one. The seeds themselves
 * are not written down: they may be newer the next time, and their times count back from then.
 */
export class Changes {
  /** Classes of which nothing is kept, since nobody said how to make them again. */
  readonly unknown = new Set<string>();
  private readonly places = new Map<object, string>();
  private readonly seeds = new Map<string, { object: object; entries: Entries }>();
  private readonly kinds: ReadonlyMap<unknown, string>;

  constructor(
    root: object,
    private readonly makers: Record<string, Maker>,
    /** Belong to the world and are not looked into. */
    private readonly closed: readonly object[],
  ) {
    this.kinds = new Map(Object.entries(makers).map(([kind, make]) => [Object.getPrototypeOf(make()), kind]));
    this.places.set(root, '');
    for (const [object, place] of this.places) {
      const entries = closed.includes(object) ? [] : entriesOf(object);
      this.seeds.set(place, { object, entries });
      entries.forEach(([key, value], at) => {
        if (isReference(key) && !this.places.has(key)) this.places.set(key, `${place}/#${at}`);
        if (!isReference(value) || this.places.has(value)) return;
        this.places.set(value, `${place}/${isReference(key) ? this.places.get(key) : key}`);
      });
    }
  }

  write(): string {
    const made: object[] = [];
    const numbers = new Map<object, number>();
    const word = (value: unknown): Word => {
      if (value === undefined) return { none: true };
      if (value instanceof Uint8Array) return { bytes: Buffer.from(value).toString('base64') };
      if (!isReference(value)) return value as Word;
      const place = this.places.get(value);
      if (place !== undefined) return { at: place };
      if (!numbers.has(value)) numbers.set(value, made.push(value) - 1);
      return { no: numbers.get(value)! };
    };
    const isKnown = (value: unknown) =>
      !isReference(value) || this.places.has(value) || this.kindOf(value) !== undefined;
    const words = (entries: Entries) =>
      entries.filter((entry) => entry.every(isKnown)).map(([key, value]): [Word, Word] => [word(key), word(value)]);

    const changes: Change[] = [];
    for (const [place, seed] of this.seeds) {
      if (this.closed.includes(seed.object) || isAsBefore(seed.object, seed.entries)) continue;
      const change = Array.isArray(seed.object)
        ? this.changeOfList(seed.object, seed.entries)
        : this.changeOfOthers(seed.object, seed.entries);
      if (change) changes.push({ place, ...change, drop: change.drop?.map(word), set: words(change.set) });
    }
    const written: Made[] = [];
    // Grows while it is being written.
    for (const object of made) written.push({ kind: this.kindOf(object)!, set: words(entriesOf(object)) });
    return JSON.stringify({ changes, made: written } satisfies Written);
  }

  /**
   * Does the same again. The seeds may be others by now: what hangs on something that is no longer there is left out,
   * and everything else is kept. Answers how many changes that cost.
   */
  read(text: string): number {
    const { changes, made } = JSON.parse(text) as Written;
    const broken = this.findBroken(made);
    const isThere = (word: Word): boolean => {
      if (typeof word !== 'object' || word === null) return true;
      return 'at' in word ? this.seeds.has(word.at) : !('no' in word && broken.has(word.no));
    };
    const objects = made.map(({ kind }) => this.make(kind));
    const value = (word: Word): unknown => {
      if (typeof word !== 'object' || word === null) return word;
      if ('none' in word) return undefined;
      if ('bytes' in word) return Buffer.from(word.bytes, 'base64');
      return 'no' in word ? objects[word.no] : this.seeds.get(word.at)!.object;
    };
    let lost = 0;
    const pairs = (set: [Word, Word][]) => {
      const kept = set.filter((pair) => pair.every(isThere));
      lost += set.length - kept.length;
      return kept.map(([key, each]) => [value(key), value(each)] as const);
    };

    made.forEach(({ set }, at) => {
      if (!broken.has(at)) for (const pair of pairs(set)) put(objects[at]!, pair);
    });
    for (const { place, cut, drop = [], set } of changes) {
      const object = this.seeds.get(place)?.object;
      if (!object) lost += 1;
      else if (Array.isArray(object)) object.splice(...cut!, ...pairs(set).map(([, each]) => each));
      else {
        for (const key of drop.filter(isThere)) (object as Map<unknown, unknown>).delete(value(key));
        for (const pair of pairs(set)) put(object, pair);
      }
    }
    for (const object of [...objects, ...this.places.keys()]) {
      const make = this.makers[this.kinds.get(Object.getPrototypeOf(object)) ?? ''];
      if (make) complete(object, make());
    }
    return lost;
  }

  /** Records without one of their parts; lists and the like only lose an entry. */
  private findBroken(made: Made[]): ReadonlySet<number> {
    const broken = new Set<number>();
    const isGone = (word: Word) =>
      typeof word === 'object' &&
      word !== null &&
      (('at' in word && !this.seeds.has(word.at)) || ('no' in word && broken.has(word.no)));
    for (let before = -1; before !== broken.size; ) {
      before = broken.size;
      made.forEach(({ kind, set }, at) => {
        if (!['list', 'map', 'set'].includes(kind) && set.some((pair) => pair.some(isGone))) broken.add(at);
      });
    }
    return broken;
  }

  private changeOfList(list: unknown[], entries: Entries) {
    const before = entries.map(([, value]) => value);
    let start = 0;
    while (start < before.length && start < list.length && Object.is(before[start], list[start])) start += 1;
    let end = 0;
    const most = Math.min(before.length, list.length) - start;
    while (end < most && Object.is(before.at(-1 - end), list.at(-1 - end))) end += 1;
    const set = list.slice(start, list.length - end).map((each) => [null, each] as const);
    const count = before.length - end - start;
    return count > 0 || set.length > 0 ? { cut: [start, count] as [number, number], drop: undefined, set } : undefined;
  }

  private changeOfOthers(object: object, entries: Entries) {
    const before = new Map(entries);
    const now = entriesOf(object);
    const set = now.filter(([key, value]) => !before.has(key) || !Object.is(before.get(key), value));
    const canDrop = object instanceof Map || object instanceof Set;
    const drop = canDrop ? [...before.keys()].filter((key) => !object.has(key)) : [];
    return set.length > 0 || drop.length > 0 ? { cut: undefined, drop, set } : undefined;
  }

  private kindOf(object: object): string | undefined {
    const prototype: unknown = Object.getPrototypeOf(object);
    if (prototype === Object.prototype) return 'object';
    if (Array.isArray(object)) return 'list';
    if (object instanceof Map) return 'map';
    if (object instanceof Set) return 'set';
    const name = this.kinds.get(prototype);
    if (!name) this.unknown.add(object.constructor?.name ?? 'object without a class');
    return name;
  }

  private make(kind: string): object {
    if (kind === 'object') return {};
    if (kind === 'list') return [];
    if (kind === 'map') return new Map();
    if (kind === 'set') return new Set();
    return this.makers[kind]!();
  }
}
