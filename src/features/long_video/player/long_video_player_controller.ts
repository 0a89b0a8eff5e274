import { ServerConfig } from '@/core/globals/server_config';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { SocialAPI } from '@/core/services/api_community';
import { UserAPI } from '@/core/services/api_user';
import { VideoAPI } from '@/core/services/api_video';
import { measurePlayback, type PlaybackMeasuring } from '@/core/services/monitoring/playback/measure_playback';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { viewerMarks } from '@/core/state/viewer_marks';
import { appLog } from '@/core/utils/log_service';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { isObject, looseObject } from '@/domain/parse';
import { phone } from '@/platform/phone';
import { PlayerSpeedSelector } from '@/shared/player/controls/player_speed_selector';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import type { PlayResult } from '@/shared/player/open_video';
import { pauseAdsOf } from '@/shared/player/pause_ad/short_form_pause_ad';
import { videosOf } from '../widgets/videos_of';

interface LongVideoPlayerState {
  videoModel: VideoModel | undefined;
  /** The video is still being looked for. */
  isLoading: boolean;
  /** Why there is nothing to see on this page. */
  errorMessage: string;
  recommendList: readonly VideoModel[];
  /** 1 may play, 2 must be bought first, -1 the free plays of the day are used up. */
  canPlay: 1 | 2 | -1;
  showPrerollAd: boolean;
  /** The free part of a locked video runs. */
  isPrePlaying: boolean;
  player: LongFormVideoController | undefined;
  playerErrorMsg: string;
}

const historyEvery = 5_000;
/** Seconds that a film has to move on before the service hears of its position again. */
const worthTelling = 1;

const isVideo = (value: unknown): value is VideoModel =>
  isObject(value) && typeof value.hash === 'string' && isObject(value.ext_info);

/** One film at a time: whether it may play, what stands before it, its player, and what comes next. */
export class LongVideoPlayerController extends Store<LongVideoPlayerState> {
  /** Seconds at which the next player begins. */
  private position = 0;
  /** Raised whenever another player is wanted or none, so that a late one is dropped. */
  private generation = 0;
  /** Whoever left the film standing has not asked for it again. */
  private pauseRequested = false;
  private told: number | undefined;
  private readonly historyTimer = setInterval(() => this.recordHistory(), historyEvery);
  private measuring: PlaybackMeasuring | undefined;

  constructor() {
    super({
      videoModel: undefined,
      isLoading: true,
      errorMessage: '',
      recommendList: [],
      canPlay: 1,
      showPrerollAd: false,
      isPrePlaying: false,
      player: undefined,
      playerErrorMsg: '',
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
    this.set({ videoModel: video, isLoading: false });
    // The playlist is on its way while the service says whether the video was bought.
    void SmartVideoPreloadService.instance.getPath(video.hash);
    const fresh = this.loadExtInfo(video);
    if (video.price > 0 || video.ext_info.user_id === 0) await fresh;
    if (!this.disposed) this.start();
  }

  private async fetchVideoByHash(hash: string): Promise<void> {
    if (hash === '') return this.handleError('video_hash为空');
    appLog(`通过hash获取视频: ${hash}`);
    const { code, data, error } = await VideoAPI.getInfo(hash);
    if (this.disposed) return;
    if (code !== 1) {
      UserSessionService.loginOut(code);
      return this.handleError(`获取视频信息失败: ${error || '未知错误'}`);
    }
    try {
      if (!isObject(data?.video)) throw new TypeError('no video');
      this.set({ videoModel: VideoModel.fromJson(data.video), isLoading: false });
    } catch {
      return this.handleError('视频数据格式无效');
    }
    this.start();
  }

  private handleError(errorMessage: string): void {
    appLog(`页面初始化错误: ${errorMessage}`);
    this.set({ errorMessage, isLoading: false });
  }

  private start(): void {
    this.checkPlayPermission();
    void this.loadRecommendList();
  }

  /** A recommendation was chosen: it takes the place of the film before. */
  switchToVideo(video: VideoModel): void {
    this.pausePlayback('switch_video');
    this.release();
    this.pauseRequested = false;
    this.position = 0;
    this.told = undefined;
    this.set({ videoModel: video, showPrerollAd: false, isPrePlaying: false, playerErrorMsg: '' });
    this.start();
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

  private async loadRecommendList(): Promise<void> {
    const video = this.state.videoModel;
    if (!video) return;
    const { code, data } = await VideoAPI.getRecommend(video.category);
    if (this.state.videoModel?.hash !== video.hash) return;
    this.set({ recommendList: code === 1 ? videosOf(data).filter(({ hash }) => hash !== video.hash) : [] });
  }

  // ---------- Whether it may play ----------

  private checkPlayPermission(): void {
    const { videoModel } = this.state;
    if (!videoModel) return;
    const canPlay = UserSessionService.canPlay(videoModel);
    this.set({ canPlay });
    if (canPlay !== 1) return;
    const { player } = this.state;
    if (player) player.play().catch(() => {});
    else this.playPrerollAd();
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
    this.set({ isPrePlaying: true, canPlay: 1 });
    const { player } = this.state;
    if (player) {
      void player.seekTo(0).then(() => {
        if (this.state.isPrePlaying) player.play().catch(() => {});
      });
    } else this.playPrerollAd();
  }

  /** Anything but a bought film has an advertisement before it, where there is one. */
  private playPrerollAd(): void {
    const { videoModel } = this.state;
    if (!videoModel) return;
    const { id, price, ext_info } = videoModel;
    const isBought = price > 0 && (viewerMarks.get(`bought video ${id}`) ?? ext_info.is_buy);
    const showPrerollAd = !isBought && prerollAd() !== undefined;
    this.set({ showPrerollAd });
    if (!showPrerollAd) void this.playVideo();
  }

  readonly skipAd = (): void => {
    this.pauseRequested = false;
    this.set({ showPrerollAd: false });
    void this.playVideo();
  };

  // ---------- Its player ----------

  retryPlay(): void {
    this.pauseRequested = false;
    void this.playVideo();
  }

  private async playVideo(): Promise<void> {
    const { videoModel: video } = this.state;
    if (!video || this.disposed) return;
    PlayerSpeedSelector.reset();
    this.release();
    this.set({ playerErrorMsg: '' });
    const { generation } = this;
    this.measuring = measurePlayback(video.hash);
    void this.loadUserExtInfo(video);
    const path = await SmartVideoPreloadService.instance.getPath(video.hash).catch(() => '');
    if (generation !== this.generation) return;
    if (path === '') return this.set({ playerErrorMsg: '视频源获取失败' });
    const player = new LongFormVideoController({
      path,
      startPosition: this.position,
      controls: 'gestures',
      pauseAds: pauseAdsOf(ServerConfig.appConfig.ads),
    });
    player.core.subscribe(() => this.follow(player, video));
    this.set({ player });
    if (!this.pauseRequested && phone.lifecycle.value === 'resumed') player.play().catch(() => {});
  }

  private follow(player: LongFormVideoController, video: VideoModel): void {
    if (player !== this.state.player) return;
    this.measuring?.follow(player.core.state);
    if (!player.isPlaying) return;
    this.pauseRequested = false;
    if (!this.state.isPrePlaying || player.position < video.preview_time) return;
    appLog(`试看结束，${video.preview_time}秒`);
    const canPlay = UserSessionService.canPlay(video);
    this.set({ isPrePlaying: false, canPlay });
    if (canPlay === 1) return;
    player.exitFullScreen();
    void player.pause();
  }

  pausePlayback(reason: string): void {
    appLog(`[LongVideoPlayer] 暂停播放: ${reason}`);
    this.pauseRequested = true;
    this.recordHistory(true);
    void this.state.player?.pause();
  }

  /** Whatever player there is or is on its way ends. */
  private release(): void {
    this.generation++;
    this.measuring?.end();
    this.measuring = undefined;
    const { player } = this.state;
    this.set({ player: undefined });
    player?.dispose();
  }

  // ---------- Leaving ----------

  getCloseData(): PlayResult | undefined {
    const { videoModel, player } = this.state;
    if (!videoModel) return undefined;
    return { longVideoModel: videoModel, isPlaying: player?.isPlaying ?? false, position: player?.position ?? 0 };
  }

  override dispose(): void {
    if (this.disposed) return;
    this.recordHistory(true);
    clearInterval(this.historyTimer);
    this.release();
    super.dispose();
  }

  /** Tells the service that the film is watched, and later where it was left. */
  private recordHistory(isLeaving = false): void {
    const { videoModel, player } = this.state;
    if (!videoModel || !player || player.duration === 0 || !BlocObj.user.isLogin) return;
    const { position, duration, isPlaying } = player;
    const isNews = isLeaving ? Math.abs(position - (this.told ?? position)) >= worthTelling : this.told === undefined;
    if (!isNews || !(isPlaying || isLeaving)) return;
    this.told = position;
    void SocialAPI.addHistory(videoModel.hash, Math.min(1, position / duration));
  }
}

/** The advertisement that stands before long videos. */
export const prerollAd = () => ServerConfig.appConfig.video_header_ads.find(({ status, show }) => status === 0 && show);
