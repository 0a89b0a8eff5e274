import type { TabPosition } from '../tabs/tab_position';

interface Parts {
  view: HTMLElement;
  /** Stands where the tabs stand while the header is whole. */
  mark: HTMLElement;
  panels: HTMLElement;
  /** How far below the view's upper edge the tabs stop, in page pixels. */
  bar: () => number;
}

/**
 * Panels of one scrolling page: each keeps its own place under the pinned tabs. The chosen one stands in the page;
 * the others are shifted so that a swipe shows them where they were left.
 */
export class PanelPlaces {
  private readonly tops = new Map<number, number>();
  private readonly stops: (() => void)[];
  private current: number;

  constructor(
    at: TabPosition,
    private readonly parts: Parts,
  ) {
    this.current = at.index.value;
    // Heard before the chosen panel changes and the page with it.
    const leave = () => this.tops.set(this.current, parts.view.scrollTop);
    const swipe = () => {
      if (at.value === this.current) return;
      leave();
      this.shift();
    };
    this.stops = [at.index.subscribe(leave), at.subscribe(swipe)];
  }

  end(): void {
    for (const stop of this.stops) stop();
  }

  /** How far the page scrolls until the tabs stand. */
  get pin(): number {
    return this.parts.mark.offsetTop - this.parts.bar();
  }

  /** The panel stands in the page now. */
  choose(index: number): void {
    if (index === this.current) return;
    const top = this.topOf(index, this.tops.get(this.current) ?? 0);
    this.current = index;
    this.parts.view.scrollTop = top;
    this.tops.set(index, this.parts.view.scrollTop);
    this.shift();
  }

  /** A header that shows belongs to all panels: none of them is scrolled then. */
  private topOf(index: number, top: number): number {
    const { pin } = this;
    return top < pin ? top : Math.max(pin, this.tops.get(index) ?? 0);
  }

  private shift(): void {
    const top = this.tops.get(this.current) ?? 0;
    for (const [index, panel] of [...this.parts.panels.children].entries()) {
      const shift = index === this.current ? 0 : top - this.topOf(index, top);
      (panel as HTMLElement).style.transform = shift === 0 ? '' : `translateY(${shift}px)`;
    }
  }
}
