import { ServerConfig } from '@/core/globals/server_config';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import type { PlayCode } from '@/core/services/daily_quotas';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { isBought, marks, viewerMarks } from '@/core/state/viewer_marks';
import { appLog } from '@/core/utils/log_service';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { isObject, looseObject } from '@/domain/parse';
import { answerPage } from '@/kit/paged/answer_page';
import { phone } from '@/platform/phone';
import { adsAt } from '@/shared/advertising/ads_at';
import { PlayerSpeedSelector } from '@/shared/player/controls/player_speed_selector';
import { Film } from '@/shared/player/film';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import type { PlayResult } from '@/shared/player/open_video';

interface LongVideoPlayerState {
  videoModel: VideoModel | undefined;
  /** The video is still being looked for. */
  isLoading: boolean;
  /** Why there is nothing to see on this page. */
  errorMessage: string;
  /** Another try may help. */
  canRetry: boolean;
  /** Undefined until the first ones have come. */
  recommendList: readonly VideoModel[] | undefined;
  canPlay: PlayCode;
  showPrerollAd: boolean;
  film: Film<LongFormVideoController> | undefined;
}

const isVideo = (value: unknown): value is VideoModel =>
  isObject(value) && typeof value.hash === 'string' && isObject(value.ext_info);

/** One film at a time: whether it may play, what stands before it, its player, and what comes next. */
export class LongVideoPlayerController extends Store<LongVideoPlayerState> {
  /** Seconds at which the film begins. */
  private position = 0;
  /** Whoever left the film standing has not asked for it again. */
  private pauseRequested = false;
  private readonly stopMarks = viewerMarks.subscribe(() => this.followMarks());

  constructor() {
    super({
      videoModel: undefined,
      isLoading: true,
      errorMessage: '',
      canRetry: false,
      recommendList: undefined,
      canPlay: 1,
      showPrerollAd: false,
      film: undefined,
    });
  }

  /** Takes a video with the second at which it goes on, or the hash of one. */
  async initialize(args: unknown): Promise<void> {
    if (args === undefined || args === null) return this.handleError('未提供任何参数');
    const { longVideoModel, position, video_hash } = looseObject(args);
    if (isVideo(longVideoModel)) {
      this.position = typeof position === 'number' ? position : 0;
      return this.begin(longVideoModel);
    }
    if (typeof args === 'string') return this.fetchVideoByHash(args);
    if (!isObject(args)) return this.handleError(`不支持的参数类型: ${typeof args}`);
    if (video_hash === undefined) return this.handleError('参数中未找到 longVideoModel 或 video_hash');
    return this.fetchVideoByHash(String(video_hash));
  }

  // ---------- Which video ----------

  private async begin(video: VideoModel): Promise<void> {
    this.show(video);
    fetchPlaylist(video.hash);
    const fresh = this.loadExtInfo(video);
    if (video.price > 0 || video.ext_info.user_id === 0) await fresh;
    if (this.state.videoModel?.hash === video.hash && !this.disposed) this.checkPlayPermission();
  }

  private async fetchVideoByHash(hash: string): Promise<void> {
    if (hash === '') return this.handleError('video_hash为空');
    appLog(`通过hash获取视频: ${hash}`);
    this.set({ errorMessage: '', isLoading: true, canRetry: true });
    fetchPlaylist(hash);
    const { code, data, error } = await VideoAPI.getInfo(hash);
    if (this.disposed) return;
    if (code !== 1) {
      return this.handleError(`获取视频信息失败: ${error || '未知错误'}`);
    }
    try {
      if (!isObject(data?.video)) throw new TypeError('no video');
      this.show(VideoModel.fromJson(data.video));
    } catch {
      return this.handleError('视频数据格式无效');
    }
    this.checkPlayPermission();
  }

  private handleError(errorMessage: string): void {
    appLog(`页面初始化错误: ${errorMessage}`);
    this.set({ errorMessage, isLoading: false });
  }

  private show(videoModel: VideoModel): void {
    this.set({ videoModel, isLoading: false });
    void this.loadRecommendList(videoModel);
  }

  /** A recommendation was chosen: it takes the place of the film before. */
  switchToVideo(video: VideoModel): void {
    this.pausePlayback('switch_video');
    this.release();
    this.pauseRequested = false;
    this.position = 0;
    this.set({ showPrerollAd: false });
    this.show(video);
    this.checkPlayPermission();
  }

  /** Puts fresh words about the video in its place, unless another one has taken it meanwhile. */
  private renew({ hash }: VideoModel, change: (info: VideoModelExtInfo) => VideoModelExtInfo): void {
    const { videoModel } = this.state;
    if (videoModel?.hash === hash) this.set({ videoModel: { ...videoModel, ext_info: change(videoModel.ext_info) } });
  }

  private async loadExtInfo(video: VideoModel): Promise<void> {
    const { code, data } = await VideoAPI.getExtInfo(video.hash);
    if (code !== 1 || !isObject(data?.ext_info)) return;
    try {
      const info = VideoModelExtInfo.fromJson(data.ext_info);
      this.renew(video, () => info);
    } catch (error) {
      appLog(`视频信息无法读取：${error}`);
    }
  }

  /** Whether the viewer follows the author. */
  private async loadUserExtInfo(video: VideoModel): Promise<void> {
    const { code, data } = await UserAPI.getExtInfo(video.ext_info.user_id);
    const { is_follow } = looseObject(looseObject(data?.user).ext_info);
    if (code === 1) this.renew(video, (info) => ({ ...info, is_follow: is_follow === 1 }));
  }

  private async loadRecommendList(video: VideoModel): Promise<void> {
    const page = answerPage(await VideoAPI.getRecommend(video.category), 'list', VideoModel.fromJson, '推荐加载失败');
    if (this.state.videoModel?.hash !== video.hash) return;
    this.set({ recommendList: 'items' in page ? page.items.filter(({ hash }) => hash !== video.hash) : [] });
  }

  // ---------- Whether it may play ----------

  private checkPlayPermission(): void {
    const { videoModel } = this.state;
    if (videoModel) this.goOn(UserSessionService.canPlay(videoModel));
  }

  /**
   * Alone decides what stands in the film's place: what it takes to watch, an advertisement or the film, which has
   * only one advertisement before it.
   */
  private goOn(canPlay: PlayCode, isPreview = false): void {
    const { film, videoModel } = this.state;
    const begun = this.state.showPrerollAd ? undefined : film;
    const showPrerollAd = canPlay === 1 && !begun && hasAdBefore(videoModel);
    this.set({ canPlay, showPrerollAd });
    if (canPlay !== 1 || showPrerollAd) return;
    if (!begun) this.playVideo();
    else void (isPreview ? begun.preview() : begun.play());
  }

  /** What is offered here may be bought on another page. */
  private followMarks(): void {
    const { canPlay, videoModel } = this.state;
    if (canPlay === 2 && videoModel && viewerMarks.get(marks.boughtVideo(videoModel.id))) this.checkPlayPermission();
  }

  /** What is offered costs a member less. */
  askForPrice(): void {
    const { canPlay, videoModel } = this.state;
    if (canPlay === 2 && videoModel) void this.loadExtInfo(videoModel);
  }

  /** The viewer may have gained the right to watch: a film that is there goes on where it stopped. */
  recheckPlayPermission(): void {
    this.pauseRequested = false;
    this.checkPlayPermission();
  }

  /** Shows the free part of a locked video, each time from its beginning. */
  startPreview(): void {
    appLog('试看');
    this.pauseRequested = false;
    this.position = 0;
    this.goOn(1, true);
  }

  readonly skipAd = (): void => {
    this.pauseRequested = false;
    this.set({ showPrerollAd: false });
    this.playVideo();
  };

  // ---------- The film ----------

  /** The advertisement before it has arrived: the line is free for the film. */
  readonly prepareFilm = (): void => {
    void this.makeFilm()?.prepare();
  };

  private playVideo(): void {
    PlayerSpeedSelector.reset();
    const film = this.state.film ?? this.makeFilm();
    if (this.pauseRequested || phone.lifecycle.value !== 'resumed') void film?.prepare();
    else void film?.play();
  }

  private makeFilm(): Film<LongFormVideoController> | undefined {
    const { videoModel: video } = this.state;
    if (!video || this.disposed) return undefined;
    this.release();
    void this.loadUserExtInfo(video);
    const makePlayer = (path: string, startPosition: number) =>
      new LongFormVideoController({
        path,
        startPosition,
        controls: 'gestures',
        pauseAds: adsAt('player_pause'),
      });
    const film = new Film(video, makePlayer, { position: this.position });
    // The free part has ended.
    film.subscribe(() => film.state.isOffered && this.goOn(2));
    this.set({ film });
    return film;
  }

  pausePlayback(reason: string): void {
    appLog(`[LongVideoPlayer] 暂停播放: ${reason}`);
    this.pauseRequested = true;
    this.state.film?.pause();
  }

  private release(): void {
    this.state.film?.dispose();
    this.set({ film: undefined });
  }

  // ---------- Leaving ----------

  getCloseData(): PlayResult | undefined {
    const { videoModel, film } = this.state;
    if (!videoModel) return undefined;
    const isPlaying = film?.state.player?.isPlaying ?? false;
    return { longVideoModel: videoModel, isPlaying, position: film?.position ?? this.position };
  }

  override dispose(): void {
    if (this.disposed) return;
    this.stopMarks();
    this.release();
    super.dispose();
  }
}

/** The playlist is on its way while the service is asked about the video. */
const fetchPlaylist = (hash: string): void => void SmartVideoPreloadService.instance.getPath(hash);

/** The advertisement that stands before long videos. */
export const prerollAd = () => ServerConfig.appConfig.video_header_ads.find(({ status, show }) => status === 0 && show);

/** Nobody who has paid for a film waits for it. */
const hasAdBefore = (video: VideoModel | undefined): boolean =>
  video !== undefined && !(video.price > 0 && isBought(video)) && prerollAd() !== undefined;
