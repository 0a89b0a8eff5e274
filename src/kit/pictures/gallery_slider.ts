import Swiper from 'swiper';
import { Mousewheel, Zoom } from 'swiper/modules';
import styles from './image_view.module.css';
import { PullAway } from './pull_away';

const doubleTapTime = 260;

interface GalleryOptions {
  first: number;
  onChange: (index: number) => void;
  /** A tap, or a pull away from the picture. */
  onLeave: () => void;
}

/** Moves the pictures in a frame: swiped, pinched, tapped twice to come closer, pulled down to leave. */
export class GallerySlider {
  private readonly slider: Swiper;
  private readonly pull: PullAway;
  private readonly size: ResizeObserver;
  /** The first tap of two brings the picture closer and closes nothing. */
  private closing: ReturnType<typeof setTimeout> | undefined;

  constructor(
    frame: HTMLElement,
    private readonly options: GalleryOptions,
  ) {
    const slider = new Swiper(frame, {
      modules: [Mousewheel, Zoom],
      wrapperClass: styles.row!,
      slideClass: styles.slide!,
      initialSlide: options.first,
      speed: 250,
      spaceBetween: 16,
      threshold: 6,
      mousewheel: { thresholdDelta: 10, thresholdTime: 300 },
      longSwipesRatio: 0.25,
      resistanceRatio: 0.4,
      zoom: { maxRatio: 3, toggle: false, containerClass: styles.ground! },
    });
    this.slider = slider;
    slider.on('slideChange', () => options.onChange(slider.activeIndex));
    slider.on('tap', (_, event) => this.tap(event as PointerEvent));
    this.pull = new PullAway(frame, {
      isFree: () => slider.zoom.scale === 1 && !slider.animating,
      onAway: options.onLeave,
      // The row follows the first finger, and stays for two.
      onPinch: () => {
        slider.touchEventsData.isTouched = false;
        slider.slideTo(slider.activeIndex, 0);
      },
    });
    this.size = new ResizeObserver(() => slider.update());
    this.size.observe(frame);
  }

  /** The arrow keys go from picture to picture. */
  press(key: string): void {
    if (key === 'ArrowRight') this.slider.slideNext();
    if (key === 'ArrowLeft') this.slider.slidePrev();
  }

  end(): void {
    clearTimeout(this.closing);
    this.size.disconnect();
    this.pull.end();
    this.slider.destroy(true, false);
  }

  private tap(event: PointerEvent): void {
    if ((event.target as Element).closest('button')) return;
    if (this.closing === undefined) {
      this.closing = setTimeout(this.options.onLeave, doubleTapTime);
      return;
    }
    clearTimeout(this.closing);
    this.closing = undefined;
    this.slider.zoom.toggle(event);
  }
}
