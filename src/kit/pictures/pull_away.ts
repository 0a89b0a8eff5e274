/*
 * Turns a downward drag into a transform on the view and a fading ground on its parent. A press
 * starts following the finger, and letting go either reports that the view is away or animates
 * both back. A second finger breaks off the pull and hands over to the pinch.
 */
import { followFinger } from '../fingers/follow_finger';

interface PullOptions {
  /** Whether a pull may begin now. */
  isFree: () => boolean;
  onAway: () => void;
  /** A second finger came down, to make the picture larger. */
  onPinch: () => void;
}

const enough = 110;
const fast = 0.6;

/** Lets a view be pulled down and away: it shrinks and lets through what lies beneath, and springs back if let go early. */
export class PullAway {
  private readonly listening = new AbortController();
  /**
   * Lives for one press, while `listening` lasts until `end`; a new press ends the former one.
   */
  private held: AbortController | undefined;

  constructor(
    private readonly view: HTMLElement,
    private readonly options: PullOptions,
  ) {
    view.addEventListener('pointerdown', (event) => this.press(event), { signal: this.listening.signal });
  }

  end(): void {
    this.listening.abort();
    this.held?.abort();
  }

  private press(down: PointerEvent): void {
    this.held?.abort();
    if (!down.isPrimary) {
      this.settle();
      this.options.onPinch();
      return;
    }
    this.held = new AbortController();
    followFinger(down, {
      slack: 8,
      signal: this.held.signal,
      // Only a mostly downward move begins a pull: 50 to the side needs at least 60 down.
      begin: ({ x, y }) => y >= Math.abs(x) * 1.2 && this.options.isFree(),
      move: ({ x, y }) => this.show(x, Math.max(0, y)),
      end: ({ y, speedY }) => {
        if (y > enough || speedY > fast) this.options.onAway();
        else this.settle();
      },
      lost: () => this.settle(),
    });
  }

  private show(x: number, y: number): void {
    // `clientHeight` takes no notice of the transform, so the shrinking does not disturb the
    // measure. At 400 of 800 the part is 0.5, the scale 0.75 and the ground 0.3.
    const part = Math.min(1, y / this.view.clientHeight);
    this.view.style.transform = `translate(${x}px, ${y}px) scale(${1 - part * 0.5})`;
    this.view.parentElement!.style.setProperty('--gallery-ground', String(1 - part * 1.4));
  }

  private settle(): void {
    // Read before the styles are cleared, since the way back starts from these values.
    const { transform } = this.view.style;
    if (transform === '') return;
    const around = this.view.parentElement!;
    const ground = around.style.getPropertyValue('--gallery-ground');
    this.view.style.transform = '';
    around.style.removeProperty('--gallery-ground');
    const timing = { duration: 220, easing: 'cubic-bezier(.22, 1, .36, 1)' };
    this.view.animate([{ transform }, { transform: 'none' }], timing);
    around.animate([{ '--gallery-ground': ground }, { '--gallery-ground': 1 }], timing);
  }
}
