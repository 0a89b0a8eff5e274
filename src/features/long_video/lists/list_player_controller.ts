import type { PlayCode } from '@/core/services/daily_quotas';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import type { VideoModel } from '@/domain/models/video';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { Film, filmGone } from '@/shared/player/film';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { openVideo } from '@/shared/player/open_video';

interface ListPlayerState {
  /** The film is seen in place of its cover. */
  isShown: boolean;
  code: PlayCode;
}

/** A film plays on while more than this of it is seen. */
const enough = 0.8;
const buffer = { min: 5_000, max: 30_000, beforePlayback: 800, afterRebuffer: 2_000 };

/** A video that plays in its place in a list. It stops by itself when it is scrolled away. */
export class ListPlayerController extends Store<ListPlayerState> {
  readonly film: Film<LongFormVideoController>;
  /** Since it was started, it has stood on the screen as a whole. */
  private hasArrived = false;
  private fraction = 0;

  constructor(readonly video: VideoModel) {
    super({ isShown: false, code: 1 });
    this.film = new Film(video, (path, startPosition) => this.makePlayer(path, startPosition), { tellsSteadily: true });
    this.film.subscribe(() => this.followFilm());
  }

  /** Begins, or says what it takes to watch. */
  async start(): Promise<void> {
    const code = UserSessionService.canPlay(this.video);
    this.hasArrived = this.fraction > enough;
    this.set({ code, isShown: code === 1 });
    if (code === 1) await this.film.play();
  }

  async preview(): Promise<void> {
    appLog('试看');
    this.set({ code: 1, isShown: true });
    await this.film.preview();
  }

  stop(): void {
    this.film.pause();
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
    this.stop();
    // It may be bought there.
    this.set({ code: 1 });
    const left = await openVideo(this.video, this.film.position);
    if (this.disposed || left?.longVideoModel.hash !== this.video.hash) return;
    await this.film.seekTo(left.position);
    if (!left.isPlaying) return this.release();
    this.hasArrived = false;
    this.set({ isShown: true });
    await this.film.play();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.film.dispose();
    super.dispose();
  }

  private makePlayer(path: string, startPosition: number): LongFormVideoController {
    const player = new LongFormVideoController({ path, startPosition, looping: true, buffer });
    player.core.subscribe(() => {
      // Another film has taken the sound. One that only waits for the client to be in front again goes on by itself.
      const isInFront = phone.lifecycle.value === 'resumed';
      if (player.core.state.state === 'paused' && isInFront) this.set({ isShown: false });
    });
    return player;
  }

  private followFilm(): void {
    const { player, isOffered, failures, isGone } = this.film.state;
    if (isOffered) {
      this.stop();
      this.set({ code: 2 });
    } else if (this.state.code === 2 && this.film.limit === undefined) this.set({ code: 1 });
    if (player || (failures === 0 && !isGone)) return;
    this.release();
    ToastService.error(isGone ? filmGone : '视频源获取失败');
  }

  private release(): void {
    this.film.release();
    this.set({ isShown: false });
  }
}
