export type Listener = () => void;

/** Tells its listeners that something changed; they look for themselves what. */
export class ChangeNotifier {
  private readonly listeners = new Set<Listener>();
  private ended = false;

  /** Answers the function that ends it. */
  readonly subscribe = (listener: Listener): Listener => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  protected notify(): void {
    for (const listener of [...this.listeners]) if (this.listeners.has(listener)) listener();
  }

  get disposed(): boolean {
    return this.ended;
  }

  dispose(): void {
    this.ended = true;
    this.listeners.clear();
  }
}

/** Acts once, as soon as the test holds: now, or after a change. */
export function once(source: ChangeNotifier, holds: () => boolean, act: () => void): void {
  if (holds()) {
    act();
    return;
  }
  const stop = source.subscribe(() => {
    if (!holds()) return;
    stop();
    act();
  });
}

/** One value and its listeners; setting an equal value tells nobody. */
export class ValueNotifier<T> extends ChangeNotifier {
  constructor(private current: T) {
    super();
  }

  get value(): T {
    return this.current;
  }

  set value(next: T) {
    if (Object.is(next, this.current) || this.disposed) return;
    this.current = next;
    this.notify();
  }
}

/** An immutable state that is replaced as a whole. */
export class Store<S extends object> extends ChangeNotifier {
  private current: S;

  constructor(initial: S) {
    super();
    this.current = initial;
  }

  get state(): S {
    return this.current;
  }

  /** Puts a copy with these fields in the state's place; after `dispose` nothing happens. */
  set(change: Partial<S>): void {
    if (this.disposed) return;
    const keys = Object.keys(change) as (keyof S)[];
    if (keys.every((key) => Object.is(change[key], this.current[key]))) return;
    this.current = { ...this.current, ...change };
    this.notify();
  }
}
