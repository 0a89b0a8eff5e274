import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import type { VideoHeaderAd } from '@/domain/models/ad';
import { Film } from '@/shared/player/film';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';

interface PrerollState {
  /** Undefined while the advertisement is a picture. */
  player: LongFormVideoController | undefined;
  /** Until the film begins; undefined while that is not known. */
  secondsLeft: number | undefined;
}

export const prerollPlace = '长视频片头广告';

/** Milliseconds that a picture stands before the film. */
const pictureTime = 15_000;
/** A film advertisement that has not moved for so long does not stand in the way any longer. */
const longestStandstill = 8_000;
const step = 250;

/** The advertisement before a film. Its time only runs while somebody can see it, and it always ends. */
export class PrerollController extends Store<PrerollState> {
  private readonly film: Film<LongFormVideoController> | undefined;
  private isSeen = true;
  private picture = pictureTime;
  private standstill = 0;
  private reached = 0;
  private isLoaded = false;
  private checked = performance.now();
  private readonly timer = setInterval(() => this.pass(), step);

  constructor(
    private readonly ad: VideoHeaderAd,
    /** All of it has arrived. */
    private readonly onLoaded: () => void,
    private readonly onEnd: () => void,
    overlay: LongFormVideoController['config']['overlay'],
  ) {
    super({ player: undefined, secondsLeft: undefined });
    void AdStatisticsService.reportView(ad.id, prerollPlace);
    const hash = ad.ext_info.video_hash;
    if (hash === '') return;
    const film = new Film({ hash }, (path) => new LongFormVideoController({ path, overlay }));
    this.film = film;
    film.subscribe(() => this.set({ player: film.state.player }));
    void film.play();
  }

  /** The film may begin. */
  end(): void {
    if (this.disposed) return;
    this.dispose();
    this.onEnd();
  }

  setSeen(isSeen: boolean): void {
    this.isSeen = isSeen;
  }

  togglePause(): void {
    const { film } = this;
    if (film?.state.player?.isPlaying) film.pause();
    else void film?.play();
  }

  override dispose(): void {
    if (this.disposed) return;
    clearInterval(this.timer);
    this.film?.dispose();
    super.dispose();
  }

  /** Compares times, so that a slow timer costs nobody anything. */
  private pass(): void {
    const now = performance.now();
    const passed = now - this.checked;
    this.checked = now;
    if (!this.isSeen) return;
    const { buffered = 0, duration: length = 0 } = this.state.player?.core.state ?? {};
    if (!this.isLoaded && (!this.film || (length > 0 && buffered >= length - 0.5))) {
      this.isLoaded = true;
      this.onLoaded();
    }
    if (!this.film) {
      this.picture -= passed;
      this.set({ secondsLeft: Math.max(0, Math.ceil(this.picture / 1000)) });
      if (this.picture <= 0) this.end();
      return;
    }
    const { player, failures, isGone } = this.film.state;
    const { position = 0, duration = 0 } = player ?? {};
    const state = player?.core.state.state;
    const hasFailed = isGone || failures > 0 || state === 'error';
    if (hasFailed) appLog(`[长视频片头广告] 播放失败: ${this.ad.ext_info.video_hash}`);
    if (hasFailed || state === 'ended' || (duration > 0 && position >= duration - 0.5)) {
      this.end();
      return;
    }
    if (duration > 0) this.set({ secondsLeft: Math.round(duration - position) });
    const isPausedByPerson = state === 'paused';
    this.standstill = position !== this.reached || isPausedByPerson ? 0 : this.standstill + passed;
    this.reached = position;
    if (this.standstill > longestStandstill) this.end();
  }
}
