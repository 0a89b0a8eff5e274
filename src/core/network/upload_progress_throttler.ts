export type ProgressListener = (done: number, total: number) => void;

const interval = 150;

/** Passes an upload's progress on at the pace of the eye; the last report always gets through. */
export class UploadProgressThrottler {
  private last = 0;

  constructor(private readonly listener: ProgressListener) {}

  call(sent: number, total: number, force = false): void {
    const now = Date.now();
    const complete = total >= 1 && sent >= total;
    if (!force && !complete && now - this.last < interval) return;
    this.last = now;
    this.listener(sent, total);
  }
}
