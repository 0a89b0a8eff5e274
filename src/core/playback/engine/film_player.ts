import type { VideoCore } from './video_core';

/** What owners of both players can do with a film. All times are seconds. */
export abstract class FilmPlayer {
  /** Position, duration, size, buffering and errors; views and owners subscribe to it. */
  abstract readonly core: VideoCore;
  private sought: number | undefined;
  private seekFrom = 0;
  private isSeeking = false;

  abstract dispose(): unknown;

  /** Nothing where the player has no full screen of its own. */
  exitFullScreen(): void {}

  get isPlaying(): boolean {
    return !this.core.disposed && this.core.isPlaying;
  }

  get position(): number {
    return this.core.state.position;
  }

  /** 0 until the film has told it. */
  get duration(): number {
    return this.core.state.duration;
  }

  play(): Promise<void> {
    return this.core.play();
  }

  pause(): Promise<void> {
    return this.core.pause();
  }

  seekTo(position: number): Promise<void> {
    return this.core.seekTo(position);
  }

  // ---------- A finger on the progress ----------

  /** The film stands still, and shows what lies under the finger. */
  beginSeek(): void {
    this.seekFrom = this.position;
    this.core.hold('finger', true);
  }

  /** Places that the finger has already left are skipped. */
  seekAlong(position: number): void {
    this.sought = position;
    if (!this.isSeeking) void this.runSeeks();
  }

  /** The film goes on from there, if it was playing, without showing first what the finger only passed. */
  endSeek(): void {
    const target = this.sought;
    this.sought = undefined;
    if (target !== undefined) void this.seekTo(target);
    this.core.hold('finger', false);
  }

  /** Something else took the finger away: the film goes back to where it was. */
  cancelSeek(): void {
    this.seekAlong(this.seekFrom);
    this.endSeek();
  }

  private async runSeeks(): Promise<void> {
    this.isSeeking = true;
    while (this.sought !== undefined) {
      const target = this.sought;
      this.sought = undefined;
      await this.seekTo(target);
    }
    this.isSeeking = false;
  }

  setPlaybackSpeed(speed: number): void {
    this.core.setSpeed(speed);
  }

  /** Opens the film again after an error, where it stopped. */
  retry(): Promise<void> {
    return this.core.retry();
  }
}
