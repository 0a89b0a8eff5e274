/*
 * Adds up the frame durations from `watchFrames` until they fill a second, then turns them into a
 * rate and a mean over the last 60 windows. Still time adds nothing, so one window may span
 * several gestures.
 */
import { LogService } from '@/core/utils/log_service';
import { watchFrames } from './drawn_frames';

const windowLength = 1000;
const mostKept = 60;
const highest = 120;
const low = 50;
const reportEvery = 5000;

/** How many frames a second people see while a finger moves. */
export class FPSMonitor {
  current = 60;
  average = 60;
  /** Windows with fewer than 50 frames a second. */
  lowCount = 0;
  private readonly history: number[] = [];
  private frames = 0;
  private time = 0;
  private isRunning = false;

  start(report: () => void): void {
    if (this.isRunning) return;
    this.isRunning = true;
    watchFrames((duration) => this.onFrame(duration));
    setInterval(report, reportEvery);
    LogService.instance.debug('[FPSMonitor] 开始监控');
  }

  /** Milliseconds since the frame before. */
  onFrame(duration: number): void {
    this.frames++;
    this.time += duration;
    if (this.time < windowLength) return;
    // 200 frames of 5 ms make 200 a second, which is cut to 120. Until a first window is full, the
    // 60 above stands.
    this.current = Math.min((this.frames * 1000) / this.time, highest);
    this.frames = this.time = 0;
    this.history.push(this.current);
    if (this.history.length > mostKept) this.history.shift();
    this.average = this.history.reduce((sum, rate) => sum + rate, 0) / this.history.length;
    if (this.current < low) this.lowCount++;
  }
}
