import { afterFrame } from './drawn_frames';

type Report = (type: 'firstFrame' | 'pageLoad', part: 'first_frame' | 'interactive', milliseconds: number) => void;

/** Times one page from its opening to its first picture and to the frame after it, when it answers people. */
export class PagePerformanceTracker {
  private readonly start = Date.now();
  private firstFrame: number | undefined;
  private isCompleted = false;

  constructor(private readonly report: Report) {
    afterFrame(() => {
      this.firstFrame = Date.now();
      afterFrame(() => this.markInteractive());
    });
  }

  markInteractive(): void {
    if (this.isCompleted) return;
    this.isCompleted = true;
    if (this.firstFrame !== undefined) this.report('firstFrame', 'first_frame', this.firstFrame - this.start);
    this.report('pageLoad', 'interactive', Date.now() - this.start);
  }
}
