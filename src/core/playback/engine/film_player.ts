import type { VideoCore } from './video_core';

/** What owners of both players can do with a film. All times are seconds. */
export abstract class FilmPlayer {
  /** Position, duration, size, buffering and errors; views and owners subscribe to it. */
  abstract readonly core: VideoCore;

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

  setPlaybackSpeed(speed: number): void {
    this.core.setSpeed(speed);
  }

  /** Opens the film again after an error, where it stopped. */
  retry(): Promise<void> {
    return this.core.retry();
  }
}
