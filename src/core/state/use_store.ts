/*
 * Ties the stores to React: each notification makes React take a snapshot, and the component draws
 * again only if that is not identical to the one before.
 */
import { useRef, useSyncExternalStore } from 'react';
import type { Listener, ValueNotifier } from './notifier';

/** Whatever holds a state and tells of its changes. */
interface StateSource<S> {
  readonly state: S;
  readonly subscribe: (listener: Listener) => Listener;
}

function sameFields(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!a || !b || typeof a !== 'object' || typeof b !== 'object') return false;
  const [first, second] = [Object.getPrototypeOf(a), Object.getPrototypeOf(b)];
  // Instances of classes are equal only when identical; plain objects and arrays are compared one
  // level deep.
  if (first !== second || (first !== Object.prototype && first !== Array.prototype)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.is(a[key as keyof typeof a], b[key as keyof typeof b]))
  );
}

/** Draws again when what `select` picks out of the state has changed. */
export function useStore<S extends object, T = S>(
  store: StateSource<S>,
  select: (state: S) => T = (state) => state as never,
): T {
  const last = useRef<{ value: T } | undefined>(undefined);
  return useSyncExternalStore(store.subscribe, () => {
    const value = select(store.state);
    // A selector that builds a new object on each call would otherwise give React a different
    // snapshot every time, and drawing would never settle.
    if (last.current && sameFields(last.current.value, value)) return last.current.value;
    last.current = { value };
    return value;
  });
}

export function useValue<T>(notifier: ValueNotifier<T>): T {
  return useSyncExternalStore(notifier.subscribe, () => notifier.value);
}
