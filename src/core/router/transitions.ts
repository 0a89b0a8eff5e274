import { ValueNotifier } from '../state/notifier';
import type { Entry } from './navigator';

interface Pull {
  /** In page pixels, of the sheet's height. */
  by: number;
  height: number;
  /** Such pixels a millisecond, when the finger has left. */
  speed: number;
  /** How the sheet goes on by itself, and the shade with it. */
  pace?: Pace;
}

interface Pace {
  duration: number;
  easing: string;
}

const unheld: Pull = { by: 0, height: 1, speed: 0 };

/** How far a finger has pulled the topmost sheet down. */
export const pulled = new ValueNotifier(unheld);
export const letGo = (pace: Pace): void => {
  pulled.value = { ...unheld, pace };
};

interface Motion {
  from: Keyframe;
  to: Keyframe;
  enter: KeyframeAnimationOptions;
  leave: KeyframeAnimationOptions;
}

const rest = { transform: 'none' };

/** How a sheet leaves that no finger has flung: it moves at once, so that a tap has an answer. */
const away: Pace = { duration: 250, easing: 'cubic-bezier(.333, .1, .667, .433)' };

/**
 * How pages come and go. Only transform and opacity move, so the engine draws every frame by itself, also while
 * the page's own code is loading. A leaving curve is the arriving one run backwards.
 */
const motions: Record<string, Motion> = {
  slide: {
    from: { transform: 'translateX(100%)' },
    to: rest,
    enter: { duration: 300, easing: 'cubic-bezier(.35, .91, .33, .97)' },
    leave: { duration: 300, easing: 'cubic-bezier(.35, .91, .33, .97)' },
  },
  slide_up: {
    from: { transform: 'translateY(100%)' },
    to: rest,
    enter: { duration: 200, easing: 'cubic-bezier(.4, 0, .2, 1)' },
    leave: { duration: 200, easing: 'cubic-bezier(.8, 0, .6, 1)' },
  },
  fade: { from: { opacity: 0 }, to: { opacity: 1 }, enter: { duration: 100 }, leave: { duration: 100 } },
  // Scale and fade run apart: the card overshoots, its light does not.
  dialog: {
    from: { transform: 'scale(0)' },
    to: rest,
    enter: { duration: 300, easing: 'cubic-bezier(.175, .885, .32, 1.275)' },
    leave: { duration: 150, easing: 'cubic-bezier(.5, 0, .75, 0)' },
  },
  sheet: {
    from: { transform: 'translateY(100%)' },
    to: rest,
    enter: { duration: 300, easing: 'cubic-bezier(.22, 1, .36, 1)' },
    leave: away,
  },
};

function motionOf({ spec }: Entry): Motion | undefined {
  const motion = motions[spec.kind === 'page' ? (spec.transition ?? 'slide') : spec.kind];
  return motion && matchMedia('(prefers-reduced-motion: reduce)').matches ? motions.fade : motion;
}

/** In a layout that runs from right to left, pages come from the left. */
const mirrored = (frame: Keyframe): Keyframe =>
  frame.transform === 'translateX(100%)' && document.dir === 'rtl' ? { transform: 'translateX(-100%)' } : frame;

/** One that was let go at rest does not hang there first. */
const leastSpeed = 0.3;

/** Moves an entry in and out; leaving before it has arrived turns round where it stands. */
export class LayerMotion {
  private running: Animation[] = [];

  constructor(
    private readonly entry: Entry,
    /** The page, the card or the sheet. */
    private readonly body: HTMLElement,
  ) {}

  async enter(): Promise<void> {
    const motion = motionOf(this.entry);
    const delay = this.entry.spec.showsAfter;
    if (motion) await this.play(motion.from, motion.to, { ...motion.enter, delay });
  }

  async leave(): Promise<void> {
    const motion = motionOf(this.entry);
    if (!motion) return;
    const isUnderWay = this.running.some((one) => one.playState === 'running');
    const isSheet = motion === motions.sheet;
    if (isSheet && pulled.value.by > 0) return this.fling(pulled.value);
    if (isSheet) letGo(away);
    await (isUnderWay ? this.turnRound(motion) : this.play(motion.to, motion.from, motion.leave));
  }

  /** One that is run backwards instead is out of place for some frames where the engine moves it by itself. */
  private async turnRound({ from, leave }: Motion): Promise<void> {
    const arriving = this.running;
    const { transform, opacity } = getComputedStyle(this.body);
    const left = this.play(from.opacity === undefined ? { transform } : { opacity }, from, leave, Number(opacity));
    for (const one of arriving) one.cancel();
    await left;
  }

  /** Goes on as fast as the finger left it, and ever faster. */
  private async fling({ by, height, speed: left }: Pull): Promise<void> {
    const speed = Math.max(leastSpeed, left);
    const way = Math.max(1, height - by);
    const duration = Math.min(away.duration, way / speed);
    const start = (speed * duration) / way;
    const easing = `cubic-bezier(.333, ${start / 3}, .667, ${(1 + start) / 3})`;
    letGo({ duration, easing });
    const gone = this.play(rest, { transform: `translateY(${way}px)` }, { duration, easing });
    // The next frame is already further than the one in which the finger left.
    for (const one of this.running) one.startTime = document.timeline.currentTime;
    await gone;
  }

  private async play(from: Keyframe, to: Keyframe, options: KeyframeAnimationOptions, lit = 1): Promise<void> {
    const { body } = this;
    const timing = { ...options, fill: 'both' as const };
    this.running = [body.animate([mirrored(from), mirrored(to)], timing)];
    const arrives = this.entry.isOpen;
    const light = arrives ? [{ opacity: 0 }, { opacity: 1 }] : [{ opacity: lit }, { opacity: 0 }];
    if (this.entry.spec.kind === 'dialog' && from.opacity === undefined && to.opacity === undefined)
      this.running.push(body.animate(light, { ...timing, easing: 'linear' }));
    await this.ended();
    // An animation that stays would keep a layer of its own for every page.
    if (arrives && this.entry.isOpen) for (const one of this.running) one.cancel();
  }

  private async ended(): Promise<void> {
    await Promise.all(this.running.map((one) => one.finished)).catch(() => {});
  }
}
