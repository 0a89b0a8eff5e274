import { randomUUID } from 'node:crypto';
import type { GuestAnswer, GuestQuestion } from '../../contract/guests';

type Listener = (question: GuestQuestion) => void;

/** What scripts of embedded pages ask and wait for. With nobody there to answer they go on at once. */
export class GuestQuestions {
  private readonly listeners = new Set<Listener>();
  private readonly open = new Map<string, (answer: GuestAnswer) => void>();

  listen(listener: Listener, signal: AbortSignal): Promise<void> {
    this.listeners.add(listener);
    return new Promise((resolve) => {
      signal.addEventListener('abort', () => {
        this.listeners.delete(listener);
        if (this.listeners.size === 0) this.dropAll();
        resolve();
      });
    });
  }

  ask(question: Omit<GuestQuestion, 'id'>, left: AbortSignal): Promise<GuestAnswer> {
    if (this.listeners.size === 0) return Promise.resolve(null);
    const id = randomUUID();
    return new Promise((resolve) => {
      this.open.set(id, resolve);
      left.addEventListener('abort', () => this.answer(id, null));
      for (const listener of this.listeners) listener({ id, ...question });
    });
  }

  answer(id: string, answer: GuestAnswer): void {
    this.open.get(id)?.(answer);
    this.open.delete(id);
  }

  dropAll(): void {
    for (const id of [...this.open.keys()]) this.answer(id, null);
  }
}
