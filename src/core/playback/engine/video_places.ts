import type { ValueNotifier } from '@/core/state/notifier';
import { LastPicture, stillOf } from './last_picture';

/** A box in which the film may stand, and whether people see that box. */
interface Place {
  box: HTMLElement;
  isVisible: ValueNotifier<boolean>;
  /** Stands there while the film is in another box, which fades in above this one and out again. */
  still?: HTMLCanvasElement;
}

/** Where one film stands: in the box that asked for it last. */
export class VideoPlaces {
  private places: Place[] = [];
  private readonly picture: LastPicture;

  constructor(
    private readonly element: HTMLVideoElement,
    private readonly onSeen: (isSeen: boolean) => void,
  ) {
    this.picture = new LastPicture(element);
  }

  /** Shows the picture in this box, in place of any other that has it; answers the function that gives it back. */
  show(box: HTMLElement, isVisible: ValueNotifier<boolean>): () => void {
    const place: Place = { box, isVisible };
    this.leaveStill();
    this.places.push(place);
    box.append(this.element);
    const stop = isVisible.subscribe(this.look);
    this.look();
    return () => {
      stop();
      this.places = this.places.filter((one) => one !== place);
      if (this.element.parentNode === box) {
        const before = this.places.at(-1);
        if (before) {
          before.box.append(this.element);
          before.still?.remove();
        } else this.element.remove();
      }
      this.look();
    };
  }

  private leaveStill(below = this.places.at(-1)): void {
    if (!below) return;
    below.still = stillOf(this.element, below.still);
    if (below.still) below.box.append(below.still);
  }

  /** A moment later: a film that only changes its place is seen all the while. */
  private readonly look = (): void => {
    const [below, top] = this.places.slice(-2);
    if (top && !top.isVisible.value) this.leaveStill(below);
    setTimeout(() => {
      const isSeen = this.places.some(({ isVisible }) => isVisible.value);
      if (isSeen) this.picture.comeBack();
      else if (this.places.length > 0) this.picture.leave();
      // Its element may play another film by now.
      else this.picture.drop();
      this.onSeen(isSeen);
    });
  };
}
