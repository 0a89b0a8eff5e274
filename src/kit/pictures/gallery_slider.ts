import Swiper from 'swiper';
import { Mousewheel, Zoom } from 'swiper/modules';
import styles from './image_view.module.css';
import { PullAway } from './pull_away';

const doubleTapTime = 260;
const closest = 3;
/** Taller than any phone's screen, in widths: such a picture is one to read. */
const long = 2.5;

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
  private readonly listening = new AbortController();
  private moved = 0;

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
      zoom: { maxRatio: closest, toggle: false, containerClass: styles.ground! },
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
    const listen = { capture: true, signal: this.listening.signal };
    frame.addEventListener('pointerdown', () => this.allowWholeWidth(), listen);
    frame.addEventListener('pointermove', () => this.letTimePass(), listen);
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
    this.listening.abort();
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
    const { zoom } = this.slider;
    const { width, isLong } = this.picture;
    if (isLong && zoom.scale === 1) {
      // Without a place it comes closer from its top.
      zoom.out();
      zoom.in(width);
    } else zoom.toggle(event);
  }

  /** The one in front: how much closer it comes until it is as wide as the screen. */
  private get picture(): { ground: HTMLElement; width: number; isLong: boolean } {
    const slide = this.slider.slides[this.slider.activeIndex]!;
    const { offsetWidth, offsetHeight } = slide.querySelector<HTMLElement>('.swiper-zoom-target')!;
    const ground = slide.querySelector<HTMLElement>(`.${styles.ground}`)!;
    return { ground, width: slide.clientWidth / offsetWidth, isLong: offsetHeight > offsetWidth * long };
  }

  private allowWholeWidth(): void {
    const { ground, width, isLong } = this.picture;
    ground.dataset.swiperZoom = String(isLong ? Math.max(closest, width * 2) : closest);
  }

  /** The slider divides by the time between two movements; those of two fingers may share a millisecond. */
  private letTimePass(): void {
    let now = Date.now();
    while (now === this.moved) now = Date.now();
    this.moved = now;
  }
}
