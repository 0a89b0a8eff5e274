import { ServerConfig } from '@/core/globals/server_config';
import { faultTexts } from '@/core/playback/engine/video_core';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { SocialAPI } from '@/core/services/api_community';
import {
  countPreloads,
  measurePlayback,
  type PlaybackMeasuring,
} from '@/core/services/monitoring/playback/measure_playback';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { viewerMarks } from '@/core/state/viewer_marks';
import type { Ad } from '@/domain/models/ad';
import type { VideoModel } from '@/domain/models/video';
import { selectShortFormPauseAd } from '@/shared/player/pause_ad/short_form_pause_ad';
import { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';

interface FilmState {
  /** There while the film is the chosen one or its neighbour. */
  player: NativeShortFormVideoController | undefined;
  /** Its first picture has been there. */
  isShown: boolean;
  /** How often the film did not come; it is asked for again by itself. */
  failures: number;
  /** The person has paused it. */
  isPaused: boolean;
  /** The free part has ended: the film is offered for sale. */
  isOffered: boolean;
  /** Only while the film is paused. */
  pauseAd: Ad | undefined;
}

const nextAttempt = 2_000;
/** A film that runs dry keeps its picture for so long. */
const patience = 120_000;
const pauseAdAfter = 1_000;
/** Seconds after which a video counts as watched. */
const watchedAfter = 3;

/** One video of a feed: its player, how far anyone may watch it, and what the viewer does with it. */
export class FilmController extends Store<FilmState> {
  private isActive = false;
  /** Where it goes on when its player is made anew. */
  private position = 0;
  private watched = 0;
  /** Raised by every preparation, so that one that was given up is dropped. */
  private rounds = 0;
  private preparing = 0;
  private sought: number | undefined;
  private isSeeking = false;
  private wasPlaying = false;
  private seekFrom = 0;
  private timers = new Map<string, ReturnType<typeof setTimeout>>();
  private stopMarks = () => {};
  private measuring: PlaybackMeasuring | undefined;
  /** A player that is looked at again begins nothing new. */
  private isMeasured = false;

  constructor(
    readonly video: VideoModel,
    private readonly isAd = false,
  ) {
    super({
      player: undefined,
      isShown: false,
      failures: 0,
      isPaused: false,
      isOffered: false,
      pauseAd: undefined,
    });
  }

  /** Seconds that this viewer may watch; undefined when it is all of it. */
  private get limit(): number | undefined {
    return this.isLimited ? this.video.preview_time : undefined;
  }

  private get isLimited(): boolean {
    return this.video.price > 0 && UserSessionService.canPlay(this.video) === 2;
  }

  /** Has the first picture ready, so that the film can begin at once. */
  async prepare(): Promise<void> {
    if (this.state.player || this.preparing || this.disposed) return;
    const round = ++this.rounds;
    this.preparing = round;
    const path = await SmartVideoPreloadService.instance.getPath(this.video.hash).catch(() => '');
    if (this.preparing !== round || this.disposed) return;
    this.preparing = 0;
    if (path === '') return this.wait(() => this.prepare());
    const player = new NativeShortFormVideoController({
      path,
      looping: true,
      startPosition: this.position,
      patience,
    });
    player.core.subscribe(() => this.measuring?.follow(player.core.state));
    player.addPositionListener((position) => this.follow(position));
    player.addStateListener((state) => {
      if (state === 'error') {
        // A damaged film stays damaged: its player says so and offers another try.
        if (player.core.state.error === faultTexts.network) this.wait(() => player.retry());
      } else if (state === 'ready' || state === 'playing') this.set({ failures: 0, isShown: true });
    });
    this.set({ player });
    if (this.isActive) this.play();
  }

  /** Lets go of the player; what was watched of the film is remembered. */
  release(): void {
    this.preparing = 0;
    this.clear();
    this.endMeasuring();
    this.isMeasured = false;
    this.report();
    const { player } = this.state;
    this.set({ player: undefined, isShown: false, failures: 0 });
    void player?.dispose();
  }

  /** An active film is the chosen one of a feed that is seen. */
  setActive(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    if (isActive) {
      this.measure();
      void this.prepare();
      if (this.state.player?.state === 'error') void this.state.player.retry();
      this.play();
      return;
    }
    this.clear();
    void this.state.player?.pause();
    this.report();
  }

  /** The person has gone on to another film: when they come back, this one plays. */
  leave(): void {
    this.setActive(false);
    this.endMeasuring();
    this.set({ isPaused: false });
  }

  toggle(): void {
    const { player, isPaused, isOffered } = this.state;
    if (isOffered || !player || player.state === 'error') return;
    this.set({ isPaused: !isPaused });
    if (isPaused) {
      this.play();
      return;
    }
    void player.pause();
    if (this.isAd) return;
    this.after(pauseAdAfter, 'ad', () => {
      this.set({ pauseAd: selectShortFormPauseAd(ServerConfig.appConfig.ads) });
    });
  }

  closePauseAd(): void {
    this.stop('ad');
    this.set({ pauseAd: undefined });
  }

  // ---------- Seeking ----------

  /** The finger holds the progress bar: the film stands still and shows what lies under the finger. */
  beginSeek(): void {
    this.closePauseAd();
    this.wasPlaying = !this.state.isPaused;
    this.seekFrom = this.position;
    void this.state.player?.pause();
  }

  /** `part` of the film, from 0 to 1. Places that the finger has already left are skipped. */
  seek(part: number): void {
    const { player } = this.state;
    if (!player) return;
    const target = part * player.duration;
    this.sought = Math.min(target, this.limit ?? target);
    if (!this.isSeeking) void this.runSeeks(player);
  }

  endSeek(): void {
    if (this.wasPlaying) this.play();
  }

  /** Something else took the finger away: the film goes on where it was. */
  cancelSeek(): void {
    const duration = this.state.player?.duration ?? 0;
    if (duration > 0) this.seek(this.seekFrom / duration);
    this.endSeek();
  }

  private async runSeeks(player: NativeShortFormVideoController): Promise<void> {
    this.isSeeking = true;
    while (this.sought !== undefined) {
      const target = this.sought;
      this.sought = undefined;
      await player.seekTo(target);
    }
    this.isSeeking = false;
  }

  // ---------- Paid videos ----------

  /** Shows the free part once more. */
  async preview(): Promise<void> {
    const { player } = this.state;
    this.position = 0;
    this.stopMarks();
    await player?.seekTo(0);
    this.set({ isOffered: false, isPaused: false });
    this.play();
  }

  /** Goes on where the free part ended. */
  unlock(): void {
    if (this.isLimited) return;
    this.stopMarks();
    this.set({ isOffered: false, isPaused: false });
    this.play();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.isActive = false;
    this.release();
    this.stopMarks();
    super.dispose();
  }

  private play(): void {
    const { player, isPaused, isOffered } = this.state;
    if (!this.isActive || isPaused || isOffered || !player) return;
    this.closePauseAd();
    void player.play().catch(() => {});
  }

  private follow(position: number): void {
    const step = position - this.position;
    if (step > 0 && step < 1) this.watched += step;
    // A player that opens again begins at 0 and goes to its place from there.
    if (position > 0) this.position = position;
    const { limit } = this;
    if (limit === undefined || position < limit || this.state.isOffered || !this.isActive) return;
    this.set({ isOffered: true });
    void this.state.player?.pause();
    // It may be bought on another page too.
    this.stopMarks();
    this.stopMarks = viewerMarks.subscribe(() => this.unlock());
  }

  private measure(): void {
    if (this.isMeasured) return;
    this.isMeasured = true;
    this.measuring = measurePlayback(this.video.hash);
    countPreloads(this.video.hash);
  }

  private endMeasuring(): void {
    this.measuring?.end();
    this.measuring = undefined;
  }

  private report(): void {
    const duration = this.state.player?.duration ?? 0;
    if (this.isAd || this.watched < watchedAfter || duration === 0 || !BlocObj.user.isLogin) return;
    this.watched = 0;
    void SocialAPI.addHistory(this.video.hash, Math.min(1, this.position / duration));
  }

  /** Nobody has to ask again for what the network did not bring. */
  private wait(again: () => Promise<void>): void {
    this.set({ failures: this.state.failures + 1 });
    this.after(nextAttempt, 'attempt', () => void again());
  }

  private after(time: number, name: string, act: () => void): void {
    this.stop(name);
    this.timers.set(name, setTimeout(act, time));
  }

  private stop(name: string): void {
    clearTimeout(this.timers.get(name));
    this.timers.delete(name);
  }

  private clear(): void {
    for (const name of [...this.timers.keys()]) this.stop(name);
    this.set({ pauseAd: undefined });
  }
}
