import { useSyncExternalStore } from 'react';
import { ChangeNotifier, type Listener } from './notifier';

class Changes extends ChangeNotifier {
  readonly tell = (): void => this.notify();
}

const changesOf = new WeakMap<object, Changes>();

/** The same object, which from now on tells when one of its fields gets another value. */
export function watched<T extends object>(fields: T): T {
  const changes = new Changes();
  const object = new Proxy(fields, {
    set(target, key, value) {
      const isNew = !Object.is(Reflect.get(target, key), value);
      const isSet = Reflect.set(target, key, value);
      if (isNew) changes.tell();
      return isSet;
    },
  });
  changesOf.set(object, changes);
  return object;
}

/** Calls the listener after each change of a watched object; answers the function that ends it. */
export const watch = (object: object, listener: Listener): Listener => changesOf.get(object)!.subscribe(listener);

/** Draws again when what `select` reads out of a watched object has been replaced. */
export const useWatched = <T extends object, Value>(object: T, select: (object: T) => Value): Value =>
  useSyncExternalStore(changesOf.get(object)!.subscribe, () => select(object));
