import { ServerConfig } from '@/core/globals/server_config';
import { Store, type ValueNotifier } from '@/core/state/notifier';
import type { Ad } from '@/domain/models/ad';
import { Film, type FilmSource } from '../film';
import { selectShortFormPauseAd } from '../pause_ad/short_form_pause_ad';
import {
  NativeShortFormVideoController,
  type VideoPlayerConfig,
} from '../short_form/native_short_form_video_controller';
import type { ColumnFilm } from './film_column';

interface FilmControllerState {
  /** The person has paused it. */
  isPaused: boolean;
  /** Its turn has come: until then what belongs to it leaves the line to the film before. */
  isNear: boolean;
  /** Only while the film is paused. */
  pauseAd: Ad | undefined;
}

/** A film that runs dry keeps its picture for so long. */
const patience = 120_000;
const pauseAdAfter = 1_000;

interface FilmControllerOptions extends Pick<VideoPlayerConfig, 'looping' | 'startPosition'> {
  /** False for what is an advertisement itself. */
  hasPauseAd?: boolean;
  /** Somebody has paused it before it was known. */
  isPaused?: boolean;
  /** Followed also while it plays. */
  speed?: ValueNotifier<number>;
  /** A film that does not loop has come to its end by itself. */
  onEnded?: () => void;
}

/** One film of a column, and what the viewer does with it. */
export class FilmController extends Store<FilmControllerState> implements ColumnFilm {
  readonly film: Film<NativeShortFormVideoController>;
  private isActive = false;
  private pauseAdTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly stopSpeed: (() => void) | undefined;

  constructor(
    source: FilmSource,
    private readonly options: FilmControllerOptions = {},
  ) {
    super({ isPaused: options.isPaused ?? false, isNear: false, pauseAd: undefined });
    const { looping = true, speed, startPosition: position } = options;
    const makePlayer = (path: string, startPosition: number) => {
      const config = { path, startPosition, looping, speed: speed?.value, patience };
      const player = new NativeShortFormVideoController(config);
      player.addStateListener((state) => state === 'ended' && this.end());
      return player;
    };
    this.film = new Film(source, makePlayer, { position });
    this.stopSpeed = speed?.subscribe(() => this.film.state.player?.setPlaybackSpeed(speed.value));
  }

  /** Empty for a film that is a file. */
  get hash(): string {
    const { source } = this.film;
    return 'hash' in source ? source.hash : '';
  }

  prepare(): void {
    this.set({ isNear: true });
    void this.film.prepare();
  }

  onSettled(act: () => void): void {
    this.film.onSettled(act);
  }

  setActive(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    if (isActive) this.set({ isNear: true });
    if (!isActive) {
      this.closePauseAd();
      this.film.pause();
    } else if (this.state.isPaused) void this.film.prepare();
    else void this.film.play();
  }

  glimpse(isInSight: boolean): void {
    if (isInSight) this.set({ isNear: true });
    if (!this.film.state.isOffered) this.film.state.player?.core.glimpse(isInSight);
  }

  /** When the person comes back, it plays. */
  leave(): void {
    this.setActive(false);
    this.film.endMeasuring();
    if (this.film.state.player?.state === 'ended') void this.film.seekTo(0);
    this.set({ isPaused: false });
  }

  toggle(): void {
    const { isOffered, isGone, isBroken, failures } = this.film.state;
    // What is still on its way is paused or wanted already.
    if (isOffered || isGone || (isBroken && failures === 0)) return;
    const isPaused = !this.state.isPaused;
    this.set({ isPaused });
    this.closePauseAd();
    if (!isPaused) {
      void this.film.play();
      return;
    }
    this.film.pause();
    if (this.options.hasPauseAd === false) return;
    this.pauseAdTimer = setTimeout(() => {
      this.set({ pauseAd: selectShortFormPauseAd(ServerConfig.appConfig.ads) });
    }, pauseAdAfter);
  }

  seekBy(seconds: number): void {
    const { player, isOffered } = this.film.state;
    if (player && !isOffered) void player.seekTo(player.core.state.position + seconds);
  }

  closePauseAd(): void {
    clearTimeout(this.pauseAdTimer);
    this.set({ pauseAd: undefined });
  }

  /** Shows the free part once more. */
  preview(): void {
    this.set({ isPaused: false });
    void this.film.preview();
  }

  /** It may have been bought. */
  resume(): void {
    this.set({ isPaused: false });
    void this.film.play();
  }

  /** The film remembers where it was. */
  release(): void {
    this.closePauseAd();
    this.film.release();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.closePauseAd();
    this.stopSpeed?.();
    this.film.dispose();
    super.dispose();
  }

  /** It stands at its last picture; a tap begins it anew. */
  private end(): void {
    const wasPaused = this.state.isPaused;
    this.set({ isPaused: true });
    if (this.isActive && !wasPaused) this.options.onEnded?.();
  }
}
