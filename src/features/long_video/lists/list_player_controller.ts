import { VideoUrlService } from '@/core/playback/video_url_service';
import { SocialAPI } from '@/core/services/api_community';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import type { VideoModel } from '@/domain/models/video';
import { phone } from '@/platform/phone';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { openVideo } from '@/shared/player/open_video';
import { ToastService } from '@/shared/toast/toast_service';

interface ListPlayerState {
  player: LongFormVideoController | undefined;
  /** The film is seen in place of its cover. */
  isShown: boolean;
  /** What `UserSessionService.canPlay` answered. */
  code: 1 | 2 | -1;
}

const historyEvery = 5_000;
/** A film plays on while more than this of it is seen. */
const enough = 0.8;

/** A video that plays in its place in a list. It stops by itself when it is scrolled away. */
export class ListPlayerController extends Store<ListPlayerState> {
  private isPreview = false;
  /** Since it was started, it has stood on the screen as a whole. */
  private hasArrived = false;
  private fraction = 0;
  private generation = 0;
  /** Seconds at which the next player begins. */
  private position = 0;
  private readonly history = setInterval(() => this.recordHistory(), historyEvery);

  constructor(readonly video: VideoModel) {
    super({ player: undefined, isShown: false, code: 1 });
  }

  /** Begins, or says what it takes to watch. */
  async start(): Promise<void> {
    const code = UserSessionService.canPlay(this.video);
    this.hasArrived = this.fraction > enough;
    this.set({ code });
    if (code === 1) await this.play();
  }

  async preview(): Promise<void> {
    appLog('试看');
    this.isPreview = true;
    this.position = 0;
    this.set({ code: 1 });
    await this.state.player?.seekTo(0);
    await this.play();
  }

  stop(): void {
    this.generation++;
    void this.state.player?.pause();
    this.set({ isShown: false });
  }

  /** How much of the film is seen, from 0 to 1. */
  see(fraction: number): void {
    this.fraction = fraction;
    if (fraction > enough) this.hasArrived = true;
    else if (this.hasArrived) {
      this.hasArrived = false;
      if (this.state.isShown) appLog(`播放器${this.video.title}不在正视图`);
      this.stop();
      this.set({ code: 1 });
    }
    if (fraction === 0) this.release();
  }

  /** The film goes on in its own page, and here when it comes back playing. */
  async open(): Promise<void> {
    const position = this.state.player?.position ?? this.position;
    this.stop();
    const left = await openVideo(this.video, position);
    if (this.disposed || left?.longVideoModel.hash !== this.video.hash) return;
    this.position = left.position;
    if (!left.isPlaying) return this.release();
    this.hasArrived = false;
    await this.state.player?.seekTo(left.position);
    await this.play();
  }

  override dispose(): void {
    if (this.disposed) return;
    clearInterval(this.history);
    this.release();
    super.dispose();
  }

  private async play(): Promise<void> {
    const generation = ++this.generation;
    this.set({ isShown: true });
    const { player } = this.state;
    if (player) return player.play().catch(() => {});
    const path = await VideoUrlService.getVideoM3u8Url(this.video.hash).catch(() => '');
    if (generation !== this.generation) return;
    if (path === '') {
      this.stop();
      return ToastService.error('视频源获取失败');
    }
    const made = new LongFormVideoController({
      path,
      looping: true,
      startPosition: this.position,
      buffer: { min: 5_000, max: 30_000, beforePlayback: 800, afterRebuffer: 2_000 },
    });
    made.core.subscribe(() => this.follow(made));
    this.set({ player: made });
    await made.play().catch(() => {});
  }

  private follow(player: LongFormVideoController): void {
    const { state } = player.core.state;
    // Another film has taken the sound. One that only waits for the client to be in front again goes on by itself.
    const isInFront = phone.lifecycle.value === 'resumed';
    if (state === 'paused' && isInFront && player === this.state.player) this.set({ isShown: false });
    if (!this.isPreview || !player.isPlaying || player.position < this.video.preview_time) return;
    appLog(`试看结束，${this.video.preview_time}秒`);
    this.isPreview = false;
    const code = UserSessionService.canPlay(this.video);
    if (code === 1) return;
    this.stop();
    this.set({ code });
  }

  private release(): void {
    this.generation++;
    const { player } = this.state;
    if (!player) return;
    this.position = player.position;
    this.set({ player: undefined, isShown: false });
    player.dispose();
  }

  private recordHistory(): void {
    const { player } = this.state;
    if (player?.isPlaying && player.duration > 0)
      void SocialAPI.addHistory(this.video.hash, player.position / player.duration);
  }
}
