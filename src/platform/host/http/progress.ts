type Listener = (done: number, total: number) => unknown;

/**
 * Tells a listener how far the work is. One that lies across the link takes its time to answer: until it has, only
 * the newest figure is kept for it.
 */
export class Progress {
  private busy: Promise<void> | undefined;
  private latest: [done: number, total: number] | undefined;

  constructor(private readonly listener: Listener | undefined) {}

  report(done: number, total: number): void {
    if (!this.listener) return;
    if (this.busy) this.latest = [done, total];
    else this.tell(done, total);
  }

  /** Resolves when the last figure has been taken. */
  async settled(): Promise<void> {
    while (this.busy) await this.busy;
  }

  private tell(done: number, total: number): void {
    const answer = this.listener?.(done, total);
    if (!(answer instanceof Promise)) return;
    this.busy = answer
      .catch(() => {})
      .then(() => {
        this.busy = undefined;
        const { latest } = this;
        this.latest = undefined;
        if (latest) this.tell(...latest);
      });
  }
}
