import { followFinger } from '../fingers/follow_finger';

export type PagerEdge = 'top' | 'bottom';

interface PagerEvents {
  /** How many pages there are. */
  count: () => number;
  /** A page was chosen; the column may still be on its way there. */
  onChoose: (index: number) => void;
  /** Nothing moves any more. */
  onRest: () => void;
  /** A finger draws a neighbour into sight; 0 once it has let go. */
  onAim?: (way: -1 | 0 | 1) => void;
  /** Pulled over the first or last page and let go far enough. */
  onPull?: (edge: PagerEdge) => void;
}

/** A finger that has moved this far has said in which direction it goes. */
export const decides = 5;
/** Heights a second from which on a movement is a flick. */
const flick = 0.35;
/** How far a page must be moved without a flick. */
const farEnough = 0.3;
/** How far the column may be pulled over an edge, in heights, and from where on that means something. */
const give = 0.16;
const pullCounts = 0.075;
/** Stiffness of the way to a page, per second. */
const pull = 21;
const wheelPause = 160;

/** What a hand moves over an edge gives way less and less. */
const overEdge = (distance: number) => give * (1 - 1 / (distance / give + 1));

/** The column is as high as one page. */
const moved = (pages: number) => `translate3d(0, ${-pages * 100}%, 0)`;

/**
 * Moves a column of pages under the finger and lets it come to rest on one of them: with the finger's own speed,
 * and one page for each swipe, however fast one follows the other. The way to a page is an animation of the engine,
 * so it stays smooth while the next page is being made.
 */
export class PagerMotion {
  /** The chosen page. */
  index: number;
  private readonly listening = new AbortController();
  /** Where the column stands, in pages; while an animation runs, where it goes. */
  private at: number;
  private animation: Animation | undefined;
  private isHeld = false;
  private wheel = { time: 0, size: 0, way: 0, sum: 0, turned: 0, done: false };

  constructor(
    private readonly view: HTMLElement,
    private readonly column: HTMLElement,
    index: number,
    private readonly events: PagerEvents,
  ) {
    this.index = index;
    this.at = index;
    this.put(index);
    const { signal } = this.listening;
    view.addEventListener('pointerdown', (event) => this.press(event), { signal });
    view.addEventListener('wheel', (event) => this.turn(event), { signal, passive: false });
    const size = new ResizeObserver(() => {
      if (!this.isHeld) this.jump(this.index);
    });
    size.observe(view);
    signal.addEventListener('abort', () => size.disconnect());
  }

  end(): void {
    this.listening.abort();
    this.animation?.cancel();
  }

  /** The pages of which something is in sight now or on the way to the chosen one. */
  get inSight(): { first: number; last: number } {
    const now = this.place();
    return { first: Math.floor(Math.min(now, this.index)), last: Math.ceil(Math.max(now, this.index)) };
  }

  /** Goes to a neighbour as a swipe does; false where there is none. */
  step(way: 1 | -1): boolean {
    const to = this.index + way;
    if (to < 0 || to >= this.events.count()) return false;
    this.glide(to, 0);
    return true;
  }

  /** Stands at a page at once. */
  jump(index: number): void {
    this.stop();
    this.index = index;
    this.put(index);
  }

  private get height(): number {
    return this.view.clientHeight || 1;
  }

  private put(at: number): void {
    this.at = at;
    this.column.style.transform = moved(at);
  }

  /** Where the column is seen, also in the middle of an animation. */
  private place(): number {
    if (!this.animation) return this.at;
    return -new DOMMatrixReadOnly(getComputedStyle(this.column).transform).m42 / this.height;
  }

  private stop(): void {
    if (!this.animation) return;
    const at = this.place();
    this.animation.cancel();
    this.rest();
    this.put(at);
  }

  private rest(): void {
    this.animation = undefined;
    delete this.view.dataset.moves;
  }

  private press(down: PointerEvent): void {
    if (this.isHeld) return;
    let from = { y: 0, at: 0 };
    let farthest = 0;
    followFinger(down, {
      slack: decides,
      signal: this.listening.signal,
      begin: ({ x, y }) => {
        if (Math.abs(x) >= Math.abs(y)) return false;
        this.isHeld = true;
        this.stop();
        from = { y, at: this.at };
        return true;
      },
      move: ({ y }) => {
        const last = this.events.count() - 1;
        const wanted = from.at + (from.y - y) / this.height;
        const free = Math.min(Math.max(wanted, 0), Math.max(last, 0));
        this.put(free + Math.sign(wanted - free) * overEdge(Math.abs(wanted - free)));
        if (Math.abs(this.at - from.at) > Math.abs(farthest)) farthest = this.at - from.at;
        this.events.onAim?.(Math.sign(free - this.index) as -1 | 0 | 1);
      },
      end: ({ speedY }) => {
        this.isHeld = false;
        this.release((-speedY * 1000) / this.height, this.at - from.at, farthest);
        this.events.onAim?.(0);
      },
      lost: () => {
        if (this.isHeld) this.glide(this.index, 0);
        this.isHeld = false;
        this.events.onAim?.(0);
      },
    });
  }

  private release(speed: number, moved: number, farthest: number): void {
    const last = this.events.count() - 1;
    const over = this.at < 0 ? -this.at : this.at - Math.max(last, 0);
    if (over >= pullCounts) this.events.onPull?.(this.at < 0 ? 'top' : 'bottom');
    let way = Math.abs(moved) > farEnough ? Math.sign(moved) : 0;
    // A flick back to where the finger came from takes the movement back, also when it ends a little beyond.
    if (Math.abs(speed) > flick) way = Math.sign(speed) === Math.sign(farthest) ? Math.sign(speed) : 0;
    this.glide(Math.min(Math.max(this.index + way, 0), Math.max(last, 0)), speed);
  }

  /** `speed` is the finger's, in heights a second; the column takes it over and slows down without overshooting. */
  private glide(to: number, speed: number): void {
    this.stop();
    const from = this.at;
    const way = to - from;
    const isNew = to !== this.index;
    this.index = to;
    if (way !== 0) {
      const stiffness = matchMedia('(prefers-reduced-motion: reduce)').matches ? pull * 4 : pull;
      const { easing, duration } = approach(stiffness, Math.min(Math.max(speed / way, 0), stiffness));
      const frame = (at: number) => ({ transform: moved(at) });
      const animation = this.column.animate([frame(from), frame(to)], { duration, easing });
      this.put(to);
      this.animation = animation;
      this.view.dataset.moves = '';
      animation.finished.then(
        () => {
          if (this.animation !== animation) return;
          this.rest();
          this.events.onRest();
        },
        () => {},
      );
    }
    if (isNew) this.events.onChoose(to);
    if (way === 0) this.events.onRest();
  }

  /** One page for each turn of a wheel and each stroke over a trackpad, whose swing goes on for a second. */
  private turn(event: WheelEvent): void {
    if (event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    event.preventDefault();
    const { wheel } = this;
    const { timeStamp: time } = event;
    const size = Math.abs(event.deltaY) * (event.deltaMode === 0 ? 1 : 40);
    const way = Math.sign(event.deltaY);
    const swings = size < wheel.size || size < 50;
    const isNew =
      time - wheel.time > wheelPause ||
      (way !== wheel.way && size > 8) ||
      (time - wheel.turned > 280 && (!swings || size > wheel.size * 1.6 + 10));
    if (isNew) Object.assign(wheel, { sum: 0, done: false });
    Object.assign(wheel, { time, size, way, sum: wheel.sum + size });
    if (wheel.done || wheel.sum < 20 || this.isHeld) return;
    wheel.done = true;
    wheel.turned = time;
    if (!this.step(way as 1 | -1)) this.events.onPull?.(way < 0 ? 'top' : 'bottom');
  }
}

/** A movement that begins with the given part of its way a second and ends softly. */
function approach(stiffness: number, start: number): { easing: string; duration: number } {
  const seconds = 9 / stiffness;
  const steps = 32;
  // Critically damped: x'' = -2kx' - k²x, from 1 to 0.
  const left = (time: number) => (1 + (stiffness - start) * time) * Math.exp(-stiffness * time);
  const points = Array.from({ length: steps + 1 }, (_, step) => {
    if (step === steps) return '1';
    return (1 - left((step / steps) * seconds)).toFixed(4);
  });
  return { easing: `linear(${points.join(', ')})`, duration: seconds * 1000 };
}
