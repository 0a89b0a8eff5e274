/** Nearer than this to the end, in page pixels, counts as being there. */
const slack = 24;

/**
 * Keeps the reader's place in a conversation. Whoever reads its end goes on with it; whoever has scrolled up stays at
 * the same words, whatever comes above or below them.
 */
export class ReadingPlace {
  /** The reader is at the end and goes with it. */
  follows = true;
  private first: HTMLElement | null = null;
  private firstTop = 0;
  private last = 0;
  private gliding = false;
  private readonly size: ResizeObserver;

  constructor(
    private readonly view: HTMLElement,
    /** Holds the messages; must be what their `offsetTop` counts from. */
    private readonly rows: HTMLElement,
    private readonly onMoved: () => void,
  ) {
    view.addEventListener('scroll', this.scrolled, { passive: true });
    view.addEventListener('scrollend', this.settled);
    this.size = new ResizeObserver(() => {
      if (this.follows) this.toEnd(this.gliding);
    });
    this.size.observe(view);
    this.size.observe(rows);
  }

  private get end(): number {
    return this.view.scrollHeight - this.view.clientHeight;
  }

  toEnd(glides: boolean): void {
    this.follows = true;
    this.gliding = glides && this.end - this.view.scrollTop > 1;
    this.view.scrollTo({ top: this.end, behavior: this.gliding ? 'smooth' : 'instant' });
  }

  /** Call after every change of the messages: what has come above moves nothing that is being read. */
  keep(): void {
    const grown = this.first?.isConnected ? this.first.offsetTop - this.firstTop : 0;
    if (grown !== 0 && !this.follows) this.view.scrollTop += grown;
    this.first = this.rows.querySelector('[data-message]');
    this.firstTop = this.first?.offsetTop ?? 0;
  }

  dispose(): void {
    this.view.removeEventListener('scroll', this.scrolled);
    this.view.removeEventListener('scrollend', this.settled);
    this.size.disconnect();
  }

  private readonly scrolled = (): void => {
    const { scrollTop } = this.view;
    const isAtEnd = this.end - scrollTop <= slack;
    // Only a hand goes up. The end moves away by itself, as when the keyboard rises.
    if (isAtEnd) this.follows = true;
    else if (scrollTop < this.last - 1) this.follows = false;
    if (!this.follows) this.gliding = false;
    this.last = scrollTop;
    this.onMoved();
  };

  private readonly settled = (): void => {
    this.gliding = false;
    if (this.follows) this.toEnd(false);
  };
}
