import { VideoUrlService } from '@/core/playback/video_url_service';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import type { VideoHeaderAd } from '@/domain/models/ad';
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
  private isSeen = true;
  private picture = pictureTime;
  private standstill = 0;
  private reached = 0;
  private checked = performance.now();
  private readonly timer = setInterval(() => this.pass(), step);

  constructor(
    private readonly ad: VideoHeaderAd,
    private readonly onEnd: () => void,
    private readonly overlay: LongFormVideoController['config']['overlay'],
  ) {
    super({ player: undefined, secondsLeft: undefined });
    void AdStatisticsService.reportView(ad.id, prerollPlace);
    if (ad.ext_info.video_hash !== '') void this.playVideo(ad.ext_info.video_hash);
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
    const { player } = this.state;
    if (player?.isPlaying) void player.pause();
    else player?.play().catch(() => {});
  }

  override dispose(): void {
    if (this.disposed) return;
    clearInterval(this.timer);
    this.state.player?.dispose();
    super.dispose();
  }

  private async playVideo(hash: string): Promise<void> {
    const path = await VideoUrlService.getVideoM3u8Url(hash).catch(() => '');
    if (this.disposed) return;
    if (path === '') {
      appLog(`[长视频片头广告] 获取视频地址失败: ${hash}`);
      return this.end();
    }
    const player = new LongFormVideoController({ path, autoplay: true, overlay: this.overlay });
    player.core.subscribe(() => this.follow(player));
    this.set({ player });
  }

  private follow({ core, duration, position }: LongFormVideoController): void {
    const { state, error } = core.state;
    if (state === 'error') appLog(`[长视频片头广告] 播放失败: ${error}`);
    if (state === 'error' || state === 'ended' || (duration > 0 && position >= duration - 0.5)) this.end();
    else if (duration > 0) this.set({ secondsLeft: Math.ceil(duration - position) });
  }

  /** Compares times, so that a slow timer costs nobody anything. */
  private pass(): void {
    const now = performance.now();
    const passed = now - this.checked;
    this.checked = now;
    if (!this.isSeen) return;
    const { player } = this.state;
    if (this.ad.ext_info.video_hash === '') {
      this.picture -= passed;
      this.set({ secondsLeft: Math.max(0, Math.ceil(this.picture / 1000)) });
      if (this.picture <= 0) this.end();
      return;
    }
    const position = player?.position ?? 0;
    const isPausedByPerson = player?.core.state.state === 'paused';
    this.standstill = position !== this.reached || isPausedByPerson ? 0 : this.standstill + passed;
    this.reached = position;
    if (this.standstill > longestStandstill) this.end();
  }
}
