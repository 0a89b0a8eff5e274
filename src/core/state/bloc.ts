import { ChangeNotifier } from './notifier';
import { Questions } from './questions';

type Kind<E> = abstract new (...given: never[]) => E;

/** An app-wide state that only changes through events. They are handled one after the other, never at once. */
export abstract class Bloc<S extends { equals(other: S): boolean }, E extends object> extends ChangeNotifier {
  private readonly questions = new Map<unknown, Questions>();

  constructor(private current: S) {
    super();
  }

  get state(): S {
    return this.current;
  }

  add(event: E): void {
    this.questionsOf(event.constructor).outdate();
    this.handle(event);
  }

  /**
   * For an event that the service is asked about: called with the question, it answers the function that takes the
   * event. An event of its kind that is newer than the question stands.
   */
  ask<Asked extends E>(kind: Kind<Asked>): (event: Asked) => void {
    const counts = this.questionsOf(kind).ask();
    return (event) => {
      if (counts()) this.handle(event);
    };
  }

  private handle(event: E): void {
    queueMicrotask(() => {
      const next = this.reduce(this.current, event);
      if (this.disposed || next.equals(this.current)) return;
      this.current = next;
      this.notify();
    });
  }

  private questionsOf(kind: unknown): Questions {
    const questions = this.questions.get(kind) ?? new Questions();
    this.questions.set(kind, questions);
    return questions;
  }

  protected abstract reduce(state: S, event: E): S;
}
