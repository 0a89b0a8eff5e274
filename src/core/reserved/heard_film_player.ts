/*
 * Turns the state changes of `core` into calls for position and error listeners. `hear` keeps the
 * previous state for each listener, so that a change elsewhere in the state does not reach it.
 */
import { FilmPlayer } from '../playback/engine/film_player';
import type { VideoCore } from '../playback/engine/video_core';

type CoreState = VideoCore['state'];
/** Seconds. */
type PositionListener = (position: number, duration: number) => void;
type ErrorListener = (message: string) => void;

/** Listeners beside `core`, which whoever wants to know a film's position or errors subscribes to. */
export abstract class HeardFilmPlayer extends FilmPlayer {
  /**
   * Both kinds share this map, so one function holds one subscription at a time.
   */
  private readonly stops = new Map<unknown, () => void>();

  addPositionListener(listener: PositionListener): void {
    this.hear(listener, (now, before) => {
      if (now.position !== before.position || now.duration !== before.duration) listener(now.position, now.duration);
    });
  }

  /**
   * An arrow property, so it can be passed on without losing `this`.
   */
  removePositionListener = (listener: PositionListener): void => this.forget(listener);

  addErrorListener(listener: ErrorListener): void {
    this.hear(listener, (now, before) => {
      // The same message is told again only if the error changed or was cleared in between.
      if (now.error && now.error !== before.error) listener(now.error);
    });
  }

  removeErrorListener = (listener: ErrorListener): void => this.forget(listener);

  private hear(listener: unknown, tell: (now: CoreState, before: CoreState) => void): void {
    let before = this.core.state;
    // Adding a listener again replaces its subscription instead of calling it twice.
    this.forget(listener);
    const stop = this.core.subscribe(() => {
      const now = this.core.state;
      tell(now, before);
      before = now;
    });
    this.stops.set(listener, stop);
  }

  private forget(listener: unknown): void {
    this.stops.get(listener)?.();
    this.stops.delete(listener);
  }
}
