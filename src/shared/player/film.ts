import type { FilmPlayer } from '@/core/playback/engine/film_player';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoUrlService } from '@/core/playback/video_url_service';
import { SocialAPI } from '@/core/services/api/api_social';
import {
  countPreloads,
  measurePlayback,
  type PlaybackMeasuring,
} from '@/core/services/monitoring/playback/measure_playback';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { once, Store } from '@/core/state/notifier';
import { viewerMarks } from '@/core/state/viewer_marks';
import { appLog } from '@/core/utils/log_service';
import type { VideoModel } from '@/domain/models/video';

/**
 * What is played. Of a video of the service the free part, the watch history and the measurements are seen to; any
 * other film has a hash or a path, which may be an address.
 */
export type FilmSource = VideoModel | { hash: string } | { path: string };

interface FilmState<Player> {
  /** There from the moment that the film's playlist is. */
  player: Player | undefined;
  /** Its first picture has been there. */
  isShown: boolean;
  /** How often in a row it did not come; it is asked for again by itself. */
  failures: number;
  /** The player cannot go on with it. */
  isBroken: boolean;
  /** There is no such film any more. */
  isGone: boolean;
  /** The free part has ended: the film stands still until it is bought or seen from its beginning. */
  isOffered: boolean;
}

interface FilmOptions {
  /** Seconds at which it begins. */
  position?: number;
  /** The service hears every few seconds how far the film is, not only when it is left. */
  tellsSteadily?: boolean;
}

export const filmGone = '视频已下架，看看别的吧';

const nextAttempt = 2_000;
/** Seconds of watching after which a film belongs to the watched ones, at once or when it is left. */
const countsAfter = 5;
const countsWhenLeft = 3;
/** Seconds that a film has to move on before the service hears of it again. */
const worthTelling = 1;

/**
 * One film, from the wish to see it until it is left:
 *
 *     const film = new Film(video, (path, startPosition) => new LongFormVideoController({ path, startPosition }));
 *     void film.play();
 *
 * It finds the playlist, uses what was fetched ahead, and drops what is no longer wanted. All times are seconds.
 */
export class Film<Player extends FilmPlayer> extends Store<FilmState<Player>> {
  /** Where the film is, or goes on when it has a player again. */
  position: number;
  private isWanted = false;
  /** The search for the playlist that counts. */
  private search: object | undefined;
  private attempt: ReturnType<typeof setTimeout> | undefined;
  private measuring: PlaybackMeasuring | undefined;
  /** A player that is looked at again begins no new measurement. */
  private isMeasured = false;
  /** Seconds watched since the service heard of it, and where that was. */
  private watched = 0;
  private told: number | undefined;
  private readonly stopMarks = viewerMarks.subscribe(() => this.followMarks());

  constructor(
    readonly source: FilmSource,
    private readonly makePlayer: (path: string, startPosition: number) => Player,
    private readonly options: FilmOptions = {},
  ) {
    super({ player: undefined, isShown: false, failures: 0, isBroken: false, isGone: false, isOffered: false });
    this.position = options.position ?? 0;
  }

  /** Seconds that this viewer may see; undefined when it is all of it. */
  get limit(): number | undefined {
    const { video } = this;
    return video && UserSessionService.mayPlay(video) === 2 ? video.preview_time : undefined;
  }

  /** Has the first picture ready, so that the film can begin at once. */
  async prepare(): Promise<void> {
    if (this.state.player || this.search || this.disposed) return;
    const search = {};
    this.search = search;
    const path = await this.findPath();
    if (this.search !== search) return;
    this.search = undefined;
    const isGone = path === '' && 'hash' in this.source && VideoUrlService.isGone(this.source.hash);
    this.set({ isGone });
    if (isGone) return;
    if (path === '') {
      this.set({ failures: this.state.failures + 1 });
      this.attempt = setTimeout(() => void this.prepare(), nextAttempt);
      return;
    }
    const player = this.makePlayer(path, this.position);
    player.core.limit = () => this.limit;
    player.core.subscribe(() => this.follow(player));
    this.set({ player });
    this.run();
  }

  /** Acts once the first picture is there, or is known not to come for now. */
  onSettled(act: () => void): void {
    const isSettled = () => {
      const { isShown, failures, isBroken, isGone } = this.state;
      return isShown || failures > 0 || isBroken || isGone;
    };
    once(this, isSettled, act);
  }

  /** Begins or goes on, as soon as the film is there; an offered one does once it is bought. */
  async play(): Promise<void> {
    this.isWanted = true;
    this.measure();
    clearTimeout(this.attempt);
    if (this.state.player) this.run();
    else await this.prepare();
  }

  pause(): void {
    this.isWanted = false;
    void this.state.player?.pause();
    this.tell();
  }

  async seekTo(position: number): Promise<void> {
    this.position = position;
    await this.state.player?.seekTo(position);
  }

  /** Shows the free part from its beginning. */
  async preview(): Promise<void> {
    await this.seekTo(0);
    this.set({ isOffered: false });
    await this.play();
  }

  /** Lets go of the player; the film remembers where it was. */
  release(): void {
    clearTimeout(this.attempt);
    this.search = undefined;
    this.tell();
    this.endMeasuring();
    this.isMeasured = false;
    const { player } = this.state;
    this.set({ player: undefined, isShown: false, failures: 0, isBroken: false });
    player?.exitFullScreen();
    void player?.dispose();
  }

  /** Somebody has gone on to another film, though this one keeps its player. */
  endMeasuring(): void {
    this.measuring?.end();
    this.measuring = undefined;
  }

  override dispose(): void {
    if (this.disposed) return;
    this.isWanted = false;
    this.release();
    this.stopMarks();
    super.dispose();
  }

  private get video(): VideoModel | undefined {
    return 'price' in this.source ? this.source : undefined;
  }

  private findPath(): Promise<string> {
    if ('path' in this.source) return Promise.resolve(this.source.path);
    return SmartVideoPreloadService.instance.getPath(this.source.hash).catch(() => '');
  }

  private run(): void {
    const { player, isOffered } = this.state;
    if (!player || !this.isWanted) return;
    if (isOffered && this.limit !== undefined) return;
    this.set({ isOffered: false });
    if (player.core.state.state === 'error') void player.retry();
    player.play().catch(() => {});
  }

  private follow(player: Player): void {
    if (player !== this.state.player) return;
    const { core, position } = player;
    const { hasPicture, failures, state } = core.state;
    this.measuring?.follow(core.state);
    this.set({ isShown: this.state.isShown || hasPicture, failures, isBroken: state === 'error' });
    const step = position - this.position;
    if (step > 0 && step < 1) this.watched += step;
    // A player that opens again begins at 0 and goes to its place from there.
    if (position > 0) this.position = position;
    const isNews = this.told === undefined || this.options.tellsSteadily;
    if (isNews && this.watched >= countsAfter) this.tell();
    const { limit } = this;
    if (limit === undefined || position < limit || this.state.isOffered || !player.isPlaying) return;
    appLog(`试看结束，${limit}秒`);
    this.set({ isOffered: true });
    player.exitFullScreen();
    void player.pause();
  }

  /** It may be bought on another page too. */
  private followMarks(): void {
    if (this.state.isOffered && this.limit === undefined) {
      this.set({ isOffered: false });
      this.run();
    }
  }

  private measure(): void {
    if (this.isMeasured || !this.video) return;
    this.isMeasured = true;
    const { hash } = this.video;
    this.measuring = measurePlayback(hash);
    countPreloads(hash);
  }

  /** Keeps the watch history. */
  private tell(): void {
    const { video, told, watched, position } = this;
    const duration = this.state.player?.duration ?? 0;
    if (!video || duration === 0 || !BlocObj.user.isLogin) return;
    if (told === undefined ? watched < countsWhenLeft : Math.abs(position - told) < worthTelling) return;
    this.told = position;
    this.watched = 0;
    void SocialAPI.addHistory(video.hash, Math.min(1, position / duration));
  }
}
