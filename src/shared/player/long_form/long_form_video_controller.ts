import type { ReactNode } from 'react';
import { FilmPlayer } from '@/core/playback/engine/film_player';
import { VideoCore } from '@/core/playback/engine/video_core';
import { type BufferConfig, VideoPlayerOptimizer } from '@/core/playback/video_player_optimizer';
import { Screen } from '@/core/services/device/screen';
import { ValueNotifier } from '@/core/state/notifier';
import type { Ad } from '@/domain/models/ad';
import { openFullScreen } from './full_screen';

export interface LongFormVideoConfig {
  /** A path of the phone or an address of the network. */
  path: string;
  autoplay?: boolean;
  looping?: boolean;
  muted?: boolean;
  /** Seconds. */
  startPosition?: number;
  speed?: number;
  /** That of long films on this device unless given. */
  buffer?: BufferConfig;
  /** `cover` fills the box and cuts what does not fit. */
  fit?: 'contain' | 'cover';
  /**
   * What lies over the picture: `CustomPlayerControl`, the plain bar with or without a way to the full screen,
   * or nothing.
   */
  controls?: 'gestures' | 'bar' | 'bar without full screen' | 'none';
  /** Lies over the picture in place of controls, also in full screen. */
  overlay?: (player: LongFormVideoController) => ReactNode;
  /** One of these stands over the picture while the person pauses; only with `gestures`. */
  pauseAds?: readonly Ad[];
  /** A high film may stay upright in full screen. */
  fullScreen?: 'landscape' | 'as the film';
}

/**
 * The player of films that people sit down for. It begins when `play` is called or `autoplay` says so, never ends by
 * itself, and stays silent while its page is covered. All times are seconds.
 */
export class LongFormVideoController extends FilmPlayer {
  readonly core: VideoCore;
  readonly isFullScreen = new ValueNotifier(false);
  /** Resolves when the film is ready to play; fails, in the person's words, when it cannot be opened. */
  readonly ready: Promise<void>;
  private closeFullScreen: (() => void) | undefined;
  private brightnessBefore: number | undefined;

  constructor(readonly config: LongFormVideoConfig) {
    super();
    const { path, autoplay, looping = false, muted = false, startPosition = 0, speed = 1 } = config;
    const buffer = config.buffer ?? VideoPlayerOptimizer.instance.getBufferConfig();
    this.core = new VideoCore({ path, looping, muted, startPosition, speed, buffer });
    this.ready = new Promise((resolve, reject) => {
      const stop = this.core.subscribe(() => {
        const { state, error } = this.core.state;
        if (state === 'loading' || state === 'idle') return;
        stop();
        if (state === 'error') reject(new Error(error));
        else resolve();
      });
    });
    this.ready.catch(() => {});
    if (autoplay) this.core.play().catch(() => {});
  }

  /** For this film only: the screen is as bright as before when it has gone. */
  setBrightness(value: number): void {
    this.brightnessBefore ??= Screen.brightness;
    Screen.setBrightness(value);
  }

  enterFullScreen(): void {
    if (this.isFullScreen.value || this.core.disposed) return;
    this.isFullScreen.value = true;
    this.closeFullScreen = openFullScreen(this, () => {
      this.isFullScreen.value = false;
      this.closeFullScreen = undefined;
    });
  }

  override exitFullScreen(): void {
    this.closeFullScreen?.();
  }

  dispose(): void {
    this.exitFullScreen();
    if (this.brightnessBefore !== undefined) Screen.setBrightness(this.brightnessBefore);
    this.brightnessBefore = undefined;
    this.core.dispose();
  }
}
