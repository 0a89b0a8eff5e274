import { ServerConfig } from '@/core/globals/server_config';
import { Store } from '@/core/state/notifier';
import type { Ad } from '@/domain/models/ad';
import type { VideoModel } from '@/domain/models/video';
import { Film } from '@/shared/player/film';
import { selectShortFormPauseAd } from '@/shared/player/pause_ad/short_form_pause_ad';
import { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';

interface FilmControllerState {
  /** The person has paused it. */
  isPaused: boolean;
  /** Only while the film is paused. */
  pauseAd: Ad | undefined;
}

/** A film that runs dry keeps its picture for so long. */
const patience = 120_000;
const pauseAdAfter = 1_000;

/** One video of a feed, and what the viewer does with it. */
export class FilmController extends Store<FilmControllerState> {
  readonly film: Film<NativeShortFormVideoController>;
  private isActive = false;
  private pauseAdTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly video: VideoModel,
    private readonly isAd = false,
  ) {
    super({ isPaused: false, pauseAd: undefined });
    this.film = new Film(
      isAd ? { hash: video.hash } : video,
      (path, startPosition) => new NativeShortFormVideoController({ path, startPosition, looping: true, patience }),
    );
  }

  /** An active film is the chosen one of a feed that is seen. */
  setActive(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    if (!isActive) {
      this.closePauseAd();
      this.film.pause();
    } else if (this.state.isPaused) void this.film.prepare();
    else void this.film.play();
  }

  /** The person has gone on to another film: when they come back, this one plays. */
  leave(): void {
    this.setActive(false);
    this.film.endMeasuring();
    this.set({ isPaused: false });
  }

  toggle(): void {
    const { player, isOffered } = this.film.state;
    if (isOffered || !player || player.state === 'error') return;
    const isPaused = !this.state.isPaused;
    this.set({ isPaused });
    this.closePauseAd();
    if (!isPaused) {
      void this.film.play();
      return;
    }
    this.film.pause();
    if (this.isAd) return;
    this.pauseAdTimer = setTimeout(() => {
      this.set({ pauseAd: selectShortFormPauseAd(ServerConfig.appConfig.ads) });
    }, pauseAdAfter);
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

  /** Lets go of the player; the film remembers where it was. */
  release(): void {
    this.closePauseAd();
    this.film.release();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.closePauseAd();
    this.film.dispose();
    super.dispose();
  }
}
