import { ChangeNotifier } from './notifier';

/** An app-wide state that only changes through events. They are handled one after the other, never at once. */
export abstract class Bloc<S extends { equals(other: S): boolean }, E> extends ChangeNotifier {
  constructor(private current: S) {
    super();
  }

  get state(): S {
    return this.current;
  }

  add(event: E): void {
    queueMicrotask(() => {
      const next = this.reduce(this.current, event);
      if (this.disposed || next.equals(this.current)) return;
      this.current = next;
      this.notify();
    });
  }

  protected abstract reduce(state: S, event: E): S;
}
