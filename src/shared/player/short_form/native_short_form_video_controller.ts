import { FilmPlayer } from '@/core/playback/engine/film_player';
import { VideoCore } from '@/core/playback/engine/video_core';
import type { VideoPlayerState } from '@/core/playback/engine/video_value';
import { VideoPlayerOptimizer } from '@/core/playback/video_player_optimizer';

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
/** Seconds. */
type PositionListener = (position: number, duration: number) => void;
type ErrorListener = (message: string) => void;

/**
 * The player of short films. Made without `autoplay` while another film is on, it fetches and shows the first
 * picture and no more, so that `play` starts it at once. All times are seconds.
 */
export class NativeShortFormVideoController extends FilmPlayer {
  readonly core: VideoCore;
  private readonly stateListeners = new Set<StateListener>();
  private readonly positionListeners = new Set<PositionListener>();
  private readonly errorListeners = new Set<ErrorListener>();

  constructor(readonly config: VideoPlayerConfig) {
    super();
    const { path, autoplay, looping = false, startPosition = 0, muted = false, speed = 1, patience } = config;
    const buffer = VideoPlayerOptimizer.instance.getBufferConfig({ isShortVideo: true });
    this.core = new VideoCore({ path, looping, startPosition, muted, speed, buffer, patience });
    let last = this.core.state;
    this.core.subscribe(() => {
      const now = this.core.state;
      const before = last;
      last = now;
      if (now.state !== before.state) for (const listener of [...this.stateListeners]) listener(now.state);
      if (now.position !== before.position || now.duration !== before.duration)
        for (const listener of [...this.positionListeners]) listener(now.position, now.duration);
      if (now.error && now.error !== before.error) for (const listener of [...this.errorListeners]) listener(now.error);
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
    this.positionListeners.clear();
    this.errorListeners.clear();
    this.core.dispose();
  }

  addStateListener(listener: StateListener): void {
    this.stateListeners.add(listener);
  }

  removeStateListener(listener: StateListener): void {
    this.stateListeners.delete(listener);
  }

  addPositionListener(listener: PositionListener): void {
    this.positionListeners.add(listener);
  }

  removePositionListener(listener: PositionListener): void {
    this.positionListeners.delete(listener);
  }

  addErrorListener(listener: ErrorListener): void {
    this.errorListeners.add(listener);
  }

  removeErrorListener(listener: ErrorListener): void {
    this.errorListeners.delete(listener);
  }
}
