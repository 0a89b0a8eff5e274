type EventType<T> = abstract new (...args: never[]) => T;

/** Carries events of any class from those who post them to those who asked for that class. */
class EventBus {
  private readonly subscribers = new Set<{ type: EventType<object>; listener: (event: never) => void }>();

  /** Answers the function that ends it. */
  on<T extends object>(type: EventType<T>, listener: (event: T) => void): () => void {
    const subscriber = { type, listener };
    this.subscribers.add(subscriber);
    return () => {
      this.subscribers.delete(subscriber);
    };
  }

  /** Reaches those who listen now, after the posting code has returned. */
  fire(event: object): void {
    for (const subscriber of this.subscribers)
      if (event instanceof subscriber.type)
        queueMicrotask(() => {
          if (this.subscribers.has(subscriber)) subscriber.listener(event as never);
        });
  }
}

export const Application = { eventBus: new EventBus() };
