/**
 * Turns pointer events on an element into a pull that either ends in `onAway` or springs back. A
 * press by a single finger sets the starting point, moves decide whether it is a downward pull and
 * then drag the view, and the release judges distance and speed. An undefined `from` means that
 * moves are ignored until the next suitable press.
 */
interface PullOptions {
  /** Whether a pull may begin now. */
  isFree: () => boolean;
  onAway: () => void;
}

const enough = 110;
const fast = 0.6;

/** Lets a view be pulled down and away: it shrinks and lets through what lies beneath, and springs back if let go early. */
export class PullAway {
  private readonly fingers = new Set<number>();
  private from: { x: number; y: number } | undefined;
  private pulling = false;
  private last = { y: 0, time: 0, speed: 0 };
  private readonly listening = new AbortController();

  constructor(
    private readonly view: HTMLElement,
    private readonly options: PullOptions,
  ) {
    const { signal } = this.listening;
    view.addEventListener('pointerdown', (event) => this.down(event), { signal });
    view.addEventListener('pointermove', (event) => this.move(event), { signal });
    // Releases are heard on the window, so a finger lifted outside the view still leaves the set
    // of fingers.
    window.addEventListener('pointerup', (event) => this.up(event), { signal });
    window.addEventListener('pointercancel', (event) => this.up(event), { signal });
  }

  end(): void {
    this.listening.abort();
  }

  private down({ pointerId, clientX: x, clientY: y }: PointerEvent): void {
    this.fingers.add(pointerId);
    // A second finger clears the start, which ends a running pull and springs the view back.
    this.from = this.fingers.size === 1 && this.options.isFree() ? { x, y } : undefined;
    if (!this.from && this.pulling) this.settle();
  }

  private move({ clientX, clientY, timeStamp }: PointerEvent): void {
    if (!this.from) return;
    const x = clientX - this.from.x;
    const y = clientY - this.from.y;
    if (!this.pulling) {
      if (Math.hypot(x, y) < 8) return;
      // The pull must be clearly downward: 10 across and 11 down is given up, since 11 is less
      // than 12, while 10 across and 13 down begins it.
      if (y < Math.abs(x) * 1.2 || !this.options.isFree()) {
        this.from = undefined;
        return;
      }
      this.pulling = true;
    }
    const { last } = this;
    this.last = { y: clientY, time: timeStamp, speed: (clientY - last.y) / Math.max(1, timeStamp - last.time) };
    this.show(x, Math.max(0, y));
  }

  private up({ pointerId }: PointerEvent): void {
    this.fingers.delete(pointerId);
    if (!this.pulling || !this.from) return;
    // Either is enough: a pull of 60 pixels still counts when its last move was faster than 0.6
    // pixels per millisecond.
    const isAway = this.last.y - this.from.y > enough || this.last.speed > fast;
    this.from = undefined;
    this.pulling = false;
    if (isAway) this.options.onAway();
    else this.settle();
  }

  private show(x: number, y: number): void {
    // Pulled down by half its height, the view is scaled to 0.75 and `--ground` is 0.3.
    const part = Math.min(1, y / this.view.clientHeight);
    this.view.style.transform = `translate(${x}px, ${y}px) scale(${1 - part * 0.5})`;
    this.view.parentElement?.style.setProperty('--ground', String(1 - part * 1.4));
  }

  private settle(): void {
    this.pulling = false;
    // Read before it is cleared, because the animation starts from where the finger left the view.
    const { transform } = this.view.style;
    this.view.style.transform = '';
    this.view.parentElement?.style.removeProperty('--ground');
    this.view.animate([{ transform }, { transform: 'none' }], {
      duration: 220,
      easing: 'cubic-bezier(.22, 1, .36, 1)',
    });
  }
}
