import { ChangeNotifier, ValueNotifier } from '@/core/state/notifier';

const glideTime = 250;

/**
 * Where a row of tabs stands, also between two of them. Its listeners hear every frame of a swipe and write what
 * follows from it straight to their elements; views that only need the chosen tab read `index`.
 */
export class TabPosition extends ChangeNotifier {
  readonly index: ValueNotifier<number>;
  private at: number;
  private gliding = 0;
  /** The panels install here what moves them; false when they did not animate. */
  travel: (index: number) => boolean = () => false;

  constructor(initial = 0) {
    super();
    this.at = initial;
    this.index = new ValueNotifier(initial);
  }

  /** 1.25 is a quarter of the way from the second tab to the third. */
  get value(): number {
    return this.at;
  }

  /** How much of a tab shows: 1 when it stands there alone, 0 when nothing of it does. */
  share(index: number): number {
    return Math.max(0, 1 - Math.abs(this.at - index));
  }

  /** Follows the finger. */
  follow(position: number): void {
    this.gliding++;
    this.put(position);
  }

  /** Chooses a tab, as a tap on it does. */
  go(index: number): void {
    this.index.value = index;
    if (!this.travel(index)) this.glide(index);
  }

  private put(position: number): void {
    if (position === this.at) return;
    this.at = position;
    this.notify();
  }

  private glide(to: number): void {
    const round = ++this.gliding;
    const from = this.at;
    const began = performance.now();
    const step = (now: number) => {
      if (round !== this.gliding || this.disposed) return;
      const part = Math.min(1, Math.max(0, (now - began) / glideTime));
      this.put(part === 1 ? to : from + (to - from) * (1 - (1 - part) ** 3));
      if (part < 1) requestAnimationFrame(step);
    };
    requestAnimationFrame(step);
  }
}
