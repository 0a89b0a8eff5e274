import { unitsOf } from '@/core/utils/local_point';
import { followFinger } from '../fingers/follow_finger';

type Edge = 'top' | 'bottom';

interface PullOptions {
  /** How far the content must be pulled over an edge, in page pixels; undefined where nothing happens there. */
  trigger: (edge: Edge) => number | undefined;
  /** The content stands this far over the edge; 0 when it is back. */
  onPull: (edge: Edge, shift: number, isEnough: boolean) => void;
  /** Let go far enough; answers where the content waits. */
  onRelease: (edge: Edge) => number;
}

/** The content never moves further than this. */
const limit = 220;
const wheelPause = 160;
const comeBack = 'transform 300ms cubic-bezier(.22, 1, .36, 1)';

/** What a hand moves over an edge gives way less and less. */
const give = (distance: number) => limit * (1 - 1 / ((distance * 0.55) / limit + 1));

/** Lets the content of a scrolling view be pulled over its upper and lower edge: by finger, mouse, wheel and trackpad. */
export class EdgePull {
  private readonly listening = new AbortController();
  private edge: Edge | undefined;
  private shift = 0;
  /** Where the content rests while something is on its way. */
  private rest = 0;
  private from: { x: number; y: number } | undefined;
  private wheeled = { distance: 0, time: 0, began: false };
  private wheelEnd: ReturnType<typeof setTimeout> | undefined;
  private stopTouchMoves: (() => void) | undefined;

  constructor(
    private readonly view: HTMLElement,
    private readonly content: HTMLElement,
    private readonly options: PullOptions,
  ) {
    const { signal } = this.listening;
    const passive = { signal, passive: true };
    view.addEventListener('touchstart', (event) => this.begin(event.touches), passive);
    view.addEventListener('touchend', () => this.release(), passive);
    view.addEventListener('touchcancel', () => this.release(), passive);
    view.addEventListener('pointerdown', (event) => this.press(event), { signal });
    view.addEventListener('wheel', (event) => this.wheel(event), passive);
    view.addEventListener('scroll', () => this.watchTouches(), passive);
    // A list begins at its top; to ask it now would cost a layout.
    this.watchTouches(true);
  }

  end(): void {
    this.listening.abort();
    this.stopTouchMoves?.();
    clearTimeout(this.wheelEnd);
  }

  /** Moves the content to where it waits, or back to its place. */
  settle(rest: number): void {
    this.rest = rest;
    this.edge = undefined;
    this.shift = rest;
    this.content.style.transition = comeBack;
    this.content.style.transform = rest === 0 ? '' : `translateY(${rest}px)`;
  }

  /** A list that is not at an edge scrolls without asking this code. */
  private watchTouches(needed = this.atTop || this.atBottom): void {
    if (needed === (this.stopTouchMoves !== undefined)) return;
    this.stopTouchMoves?.();
    this.stopTouchMoves = undefined;
    if (!needed) return;
    const move = (event: TouchEvent) => {
      if (event.touches.length === 1 && this.drag(event.touches[0]!) && event.cancelable) event.preventDefault();
    };
    this.view.addEventListener('touchmove', move, { passive: false });
    this.stopTouchMoves = () => this.view.removeEventListener('touchmove', move);
  }

  private get atTop(): boolean {
    return this.view.scrollTop <= 0;
  }

  private get atBottom(): boolean {
    return this.view.scrollTop + this.view.clientHeight >= this.view.scrollHeight - 1;
  }

  private begin(touches: TouchList): void {
    const [touch] = touches;
    this.from = touches.length === 1 && touch ? { x: touch.clientX, y: touch.clientY } : undefined;
  }

  /** True while the content follows the hand. */
  private drag({ clientX, clientY }: { clientX: number; clientY: number }): boolean {
    if (!this.from) return false;
    const { x, y } = unitsOf(this.view)({ x: clientX - this.from.x, y: clientY - this.from.y });
    if (!this.edge) {
      if (Math.abs(x) < 4 && Math.abs(y) < 4) return false;
      const edge = y > 0 ? 'top' : 'bottom';
      const isThere = edge === 'top' ? this.atTop : this.atBottom;
      if (Math.abs(x) > Math.abs(y) || !isThere || !this.open(edge)) {
        this.from = undefined;
        return false;
      }
    }
    this.pull(this.edge === 'top' ? y : -y);
    return true;
  }

  private open(edge: Edge): boolean {
    if (this.rest !== 0 || this.options.trigger(edge) === undefined) return false;
    this.edge = edge;
    this.content.style.transition = 'none';
    return true;
  }

  private pull(distance: number): void {
    const edge = this.edge!;
    this.shift = give(Math.max(0, distance));
    this.content.style.transform = `translateY(${edge === 'top' ? this.shift : -this.shift}px)`;
    this.options.onPull(edge, this.shift, this.isEnough);
  }

  private get isEnough(): boolean {
    return this.edge !== undefined && this.shift >= (this.options.trigger(this.edge) ?? Number.POSITIVE_INFINITY);
  }

  private release(): void {
    this.from = undefined;
    const { edge } = this;
    if (!edge) return;
    const rest = this.isEnough ? this.options.onRelease(edge) : 0;
    this.settle(rest);
    this.options.onPull(edge, 0, false);
  }

  private press(down: PointerEvent): void {
    if (down.pointerType !== 'mouse') return;
    this.from = { x: down.clientX, y: down.clientY };
    followFinger(down, {
      slack: 6,
      signal: this.listening.signal,
      begin: ({ event }) => this.drag(event),
      move: ({ event }) => this.drag(event),
      end: () => this.release(),
      lost: () => this.release(),
    });
  }

  /** A turn that begins at the edge pulls; the swing of one that arrives there does not. */
  private wheel({ deltaY, timeStamp, ctrlKey }: WheelEvent): void {
    const { wheeled } = this;
    const isNew = timeStamp - wheeled.time > wheelPause;
    wheeled.time = timeStamp;
    if (isNew) {
      wheeled.began = this.atTop && deltaY < 0;
      wheeled.distance = 0;
    }
    if (!wheeled.began || ctrlKey || (!this.edge && !(this.atTop && this.open('top')))) return;
    wheeled.distance -= deltaY;
    this.pull(wheeled.distance);
    clearTimeout(this.wheelEnd);
    this.wheelEnd = setTimeout(() => this.release(), wheelPause);
  }
}
