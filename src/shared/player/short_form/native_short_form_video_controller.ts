import { VideoCore } from '@/core/playback/engine/video_core';
import type { VideoPlayerState } from '@/core/playback/engine/video_value';
import { VideoPlayerOptimizer } from '@/core/playback/video_player_optimizer';
import { HeardFilmPlayer } from '@/core/reserved/heard_film_player';

export interface VideoPlayerConfig {
  /** What `SmartVideoPreloadService.getPath` gives. */
  path: string;
  autoplay?: boolean;
  looping?: boolean;
  /** Seconds; 0 begins at the beginning. */
  startPosition?: number;
  /** Width by height until the film has told its own. */
  displayAspectRatio?: number;
  muted?: boolean;
  speed?: number;
  /** Milliseconds that a film which has run dry waits for the network. */
  patience?: number;
}

type StateListener = (state: VideoPlayerState) => void;

/**
 * The player of short films. Made without `autoplay` while another film is on, it fetches and shows the first
 * picture and no more, so that `play` starts it at once. All times are seconds.
 */
export class NativeShortFormVideoController extends HeardFilmPlayer {
  readonly core: VideoCore;
  private readonly stateListeners = new Set<StateListener>();

  constructor(readonly config: VideoPlayerConfig) {
    super();
    const { path, autoplay, looping = false, startPosition = 0, muted = false, speed = 1, patience } = config;
    const buffer = VideoPlayerOptimizer.instance.getBufferConfig({ isShortVideo: true });
    this.core = new VideoCore({ path, looping, startPosition, muted, speed, buffer, patience });
    let last = this.state;
    this.core.subscribe(() => {
      if (this.state === last) return;
      last = this.state;
      for (const listener of [...this.stateListeners]) listener(last);
    });
    if (autoplay) void this.core.play().catch(() => {});
  }

  get state(): VideoPlayerState {
    return this.core.state.state;
  }

  get displayAspectRatio(): number {
    const { width, height } = this.core.state;
    return width && height ? width / height : (this.config.displayAspectRatio ?? 9 / 16);
  }

  async dispose(): Promise<void> {
    this.stateListeners.clear();
    this.core.dispose();
  }

  addStateListener(listener: StateListener): void {
    this.stateListeners.add(listener);
  }

  removeStateListener(listener: StateListener): void {
    this.stateListeners.delete(listener);
  }
}
