import { Store } from '@/core/state/notifier';
import type { Point } from '@/core/utils/local_point';

/** What the finger changes, and how far it has: for `seek` seconds, for `fast` the speed, else a part of 1. */
type GestureChange = { kind: 'seek' | 'brightness' | 'volume' | 'fast'; value: number } | { kind: 'none' };

export interface GestureTarget {
  readonly position: number;
  /** How far the finger may go. */
  readonly duration: number;
  readonly isPlaying: boolean;
  brightness: number;
  volume: number;
  /** Called once, when the finger leaves the screen after a seek. */
  seekTo(position: number): void;
  /** Plays faster while the finger holds; undefined goes back to the person's own speed. */
  hurry(speed: number | undefined): void;
  tap(): void;
  /** Follows the first tap, which nobody waits with. */
  doubleTap(): void;
}

const startsAt = 10;
const holdsAfter = 500;
const secondTapWithin = 280;
const fastSpeed = 2;
/** Seconds that a finger crosses from edge to edge. */
const seekSpan = 120;

const within = (value: number, most: number) => Math.min(Math.max(0, value), most);

/**
 * One finger over a film. Across seeks, up and down on the left changes the brightness and on the right the volume,
 * holding still plays faster, two taps pause.
 */
export class PlayerGestures extends Store<{ change: GestureChange }> {
  private start: (Point & { at: number }) | undefined;
  private before = 0;
  private hold: ReturnType<typeof setTimeout> | undefined;
  private lastTap = 0;

  constructor(private readonly target: GestureTarget) {
    super({ change: { kind: 'none' } });
  }

  down(point: Point): void {
    this.start = { ...point, at: Date.now() };
    this.hold = setTimeout(() => {
      if (!this.target.isPlaying) return;
      this.target.hurry(fastSpeed);
      this.set({ change: { kind: 'fast', value: fastSpeed } });
    }, holdsAfter);
  }

  /** `size` is that of the film's box. */
  move(point: Point, size: { width: number; height: number }): void {
    const { start, target } = this;
    const { change } = this.state;
    if (!start || change.kind === 'fast') return;
    const across = point.x - start.x;
    const up = start.y - point.y;
    if (change.kind === 'none') {
      if (Math.hypot(across, up) < startsAt) return;
      clearTimeout(this.hold);
      const isSeek = Math.abs(across) > Math.abs(up);
      if (isSeek && target.duration === 0) return;
      const kind = isSeek ? 'seek' : start.x < size.width / 2 ? 'brightness' : 'volume';
      this.before = kind === 'seek' ? target.position : target[kind];
      // It begins where the finger had said what it wants, so that nothing jumps.
      const part = startsAt / Math.hypot(across, up);
      this.start = { ...start, x: start.x + across * part, y: start.y - up * part };
      this.set({ change: { kind, value: this.before } });
      return;
    }
    if (change.kind === 'seek') {
      const span = Math.min(seekSpan, target.duration);
      const value = within(this.before + (across / size.width) * span, target.duration);
      this.set({ change: { kind: 'seek', value } });
      return;
    }
    const value = within(this.before + up / size.height, 1);
    target[change.kind] = value;
    this.set({ change: { kind: change.kind, value } });
  }

  up(): void {
    const { change } = this.state;
    const isTap = this.start !== undefined && change.kind === 'none' && Date.now() - this.start.at < holdsAfter;
    this.end();
    if (change.kind === 'seek') this.target.seekTo(change.value);
    if (!isTap) return;
    const isSecond = Date.now() - this.lastTap < secondTapWithin;
    this.lastTap = isSecond ? 0 : Date.now();
    if (isSecond) this.target.doubleTap();
    else this.target.tap();
  }

  /** The finger was taken away by something else: nothing is sought. */
  cancel(): void {
    this.end();
  }

  override dispose(): void {
    this.end();
    super.dispose();
  }

  private end(): void {
    clearTimeout(this.hold);
    if (this.state.change.kind === 'fast') this.target.hurry(undefined);
    this.start = undefined;
    this.set({ change: { kind: 'none' } });
  }
}
