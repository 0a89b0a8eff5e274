/*
 * Runs the playback of one drama across its episodes. Loading fetches the detail, chooses the
 * episode and second to begin with, and then shows that index in the film column, which asks back
 * through at for the controller of each episode. These controllers are kept by episode id, so they
 * outlive a reload of the detail. The place in the current episode is saved on a timer and
 * whenever the viewer switches, hides the page, leaves the app or closes the player. An ended
 * episode calls step, and where that returns false a hint is shown instead.
 */
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { BasePageController } from '@/core/state/base_page_controller';
import { AiDramaDetail, type AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { isObject } from '@/domain/parse';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { FilmColumn } from '@/shared/player/column/film_column';
import { DramaPlaces } from './drama_places';
import { EpisodeController } from './episode_controller';

interface AiDramaPlayerState {
  detail: AiDramaDetail | undefined;
  loading: boolean;
  errorMessage: string;
  currentIndex: number;
}

/**
 * In milliseconds: the place is saved every 15 seconds, so a sudden end loses about that much at
 * most.
 */
const keepPlaceEvery = 15_000;

/** One drama from episode to episode. */
export class AiDramaPlayerController extends BasePageController<AiDramaPlayerState> {
  readonly pageName = 'ai_drama_player';
  /** The pager goes on to the next episode; false where there is none. */
  step: () => boolean = () => false;
  private readonly dramaId: number;
  private readonly wantedEpisode: number;
  private readonly controllers = new Map<number, EpisodeController>();
  /** Where the first episode begins. */
  private start = { episodeId: 0, second: 0 };
  readonly column = new FilmColumn<EpisodeController>({
    at: (index) => this.at(index),
    lookAhead: (index) => this.lookAhead(index),
  });

  constructor(args: unknown) {
    super({ detail: undefined, loading: true, errorMessage: '', currentIndex: 0 });
    // Anything but an object counts as no arguments; load then refuses a drama id below 1.
    const given = isObject(args) ? args : {};
    this.dramaId = AiDramaJson.toInt(given.dramaId);
    this.wantedEpisode = AiDramaJson.toInt(given.episodeNo);
    const timer = setInterval(() => this.keepPlace(), keepPlaceEvery);
    const leave = phone.lifecycle.subscribe(() => phone.lifecycle.value !== 'resumed' && this.keepPlace());
    this.subscriptions.push(() => clearInterval(timer), leave);
  }

  /** An episode keeps its film for as long as the page stands. */
  controllerOf(episode: AiDramaEpisode): EpisodeController {
    let controller = this.controllers.get(episode.id);
    if (!controller) {
      // Applies when the controller is first made. Later calls get the same controller from the
      // map, so coming back to an episode does not jump to this second again.
      const startPosition = episode.id === this.start.episodeId ? this.start.second : 0;
      controller = new EpisodeController(this.dramaId, episode, { startPosition, onEnded: () => this.goNext() });
      this.controllers.set(episode.id, controller);
    }
    return controller;
  }

  async load(): Promise<void> {
    if (this.dramaId < 1) return this.set({ loading: false, errorMessage: '参数错误，无法播放' });
    this.set({ loading: true, errorMessage: '' });
    const { detail, failure } = await this.fetchDetail();
    if (!detail) return this.set({ loading: false, errorMessage: failure });
    if (detail.episodes.length === 0)
      return this.set({ loading: false, detail, errorMessage: '这部剧还没有可以播放的剧集' });
    // Has to finish before the column is shown, because showing it can create the first
    // controller, which takes its starting second from start.
    const currentIndex = await this.chooseStart(detail);
    if (this.disposed) return;
    this.set({ loading: false, detail, currentIndex });
    // Follows set, since the column finds its episodes through the detail in the state.
    this.column.show(currentIndex);
  }

  /** What may be watched can have changed; the episode that is on stays on. */
  async reload(): Promise<void> {
    const episode = this.currentEpisode;
    if (!episode || this.disposed) return;
    this.column.chosen?.lookAgain();
    const { detail } = await this.fetchDetail();
    // A failed or empty answer leaves the present detail in place, with no error shown.
    if (!detail?.episodes.length || this.disposed) return;
    // Existing controllers get the fresh episode data instead of being replaced, so their films go
    // on.
    for (const each of detail.episodes) {
      const controller = this.controllers.get(each.id);
      if (controller) controller.episode = each;
    }
    // The viewer may have switched during the request, so the current episode is read again. It is
    // found by number because its index in the new list can differ.
    const currentIndex = AiDramaDetail.indexOf(detail, (this.currentEpisode ?? episode).episodeNo);
    this.set({ detail, currentIndex });
    this.column.show(currentIndex);
  }

  setCurrentIndex(index: number): void {
    const { detail, currentIndex } = this.state;
    const episode = detail?.episodes[index];
    if (!episode || index === currentIndex) return;
    // Must come before the index changes: keepPlace reads the current episode, and afterwards it
    // would look at the new one.
    this.keepPlace();
    this.set({ currentIndex: index });
    this.column.choose(index);
    this.trackEvent('ai_drama_episode_switch', { drama_id: this.dramaId, episode_no: episode.episodeNo });
  }

  jumpToEpisode(number: number): void {
    // An unknown number gives -1, for which setCurrentIndex finds no episode and does nothing.
    this.setCurrentIndex(this.state.detail?.episodes.findIndex(({ episodeNo }) => episodeNo === number) ?? -1);
  }

  /** Says that there is nothing before the first or after the last episode. */
  hintAtEdge(isFirst: boolean): void {
    // Compared with false, so that a detail not yet loaded counts as finished and gets the plain
    // last-episode hint.
    const isRunning = this.state.detail?.drama.isFinished === false;
    ToastService.show(isFirst ? '已经是第一集' : isRunning ? '更新中，敬请期待' : '已经是最后一集');
  }

  toggle(): void {
    this.column.chosen?.toggle();
  }

  seekBy(seconds: number): void {
    this.column.chosen?.state.film?.seekBy(seconds);
  }

  setVisible(isVisible: boolean): void {
    this.column.setVisible(isVisible);
    if (!isVisible) this.keepPlace();
  }

  /** The episode was bought. */
  readonly onPurchased = (): void => {
    this.column.chosen?.retry();
    void this.reload();
  };

  override dispose(): void {
    if (this.disposed) return;
    // Needs the film of the current controller, so it runs before the column ends and the
    // controllers are disposed. The guard above makes a second call do nothing.
    this.keepPlace();
    this.column.end();
    for (const controller of this.controllers.values()) controller.dispose();
    super.dispose();
  }

  protected override onInit(): Promise<void> {
    return this.load();
  }

  private get currentEpisode(): AiDramaEpisode | undefined {
    return this.state.detail?.episodes[this.state.currentIndex];
  }

  private at(index: number): EpisodeController | undefined {
    const episode = this.state.detail?.episodes[index];
    return episode && this.controllerOf(episode);
  }

  private goNext(): void {
    if (!this.step()) this.hintAtEdge(false);
  }

  private async fetchDetail(): Promise<{ detail?: AiDramaDetail; failure: string }> {
    const { code, data, error } = await AiDramaApiRepository.getDetail(this.dramaId);
    if (this.disposed) return { failure: '' };
    const detail = code === 1 ? AiDramaDetail.tryParse(data) : undefined;
    return { detail, failure: code === 1 ? '剧集数据异常' : `加载失败：${error || '未知原因'}` };
  }

  /** The episode that was asked for from its beginning, else the place where the viewer left. */
  private async chooseStart(detail: AiDramaDetail): Promise<number> {
    const { episodes, resume } = detail;
    if (this.wantedEpisode > 0) return AiDramaDetail.indexOf(detail, this.wantedEpisode);
    if (!resume) return 0;
    const episode = AiDramaDetail.resumeEpisode(detail);
    if (!episode) return AiDramaDetail.indexOf(detail, resume.episodeNo);
    // The stored progress counts only for the episode it was made in. Left in episode 7 at 95 and
    // resuming 7, it starts at 95; if the episode to resume is 8, this is 0 and the place kept on
    // the device is asked instead.
    const told = episode.episodeNo === resume.episodeNo ? resume.progressSec : 0;
    this.start = { episodeId: episode.id, second: told || (await DramaPlaces.secondOf(this.dramaId, episode.id)) };
    return episodes.indexOf(episode);
  }

  private keepPlace(): void {
    const episode = this.currentEpisode;
    // Looks in the map and not through controllerOf, so saving never creates a controller. Without
    // a film there is no position worth keeping, and an earlier one is not overwritten.
    const controller = episode && this.controllers.get(episode.id);
    if (controller?.state.film) void DramaPlaces.save(this.dramaId, episode!.id, controller.position);
  }

  /** After the next episode come others; only what is open can be fetched. */
  private lookAhead(index: number): void {
    // At index 4 this takes 6, 7 and 8; index 5, the very next, is left out. Of those with a hash,
    // the first has a segment preloaded and the rest are handed to the preload service.
    const following = this.state.detail?.episodes.slice(index + 2, index + 5) ?? [];
    const [second, ...later] = following.filter(({ hash }) => hash !== '');
    if (second) void VideoSegmentPreloader.instance.preloadSegment(second.hash);
    for (const { hash } of later) SmartVideoPreloadService.instance.addPreload(hash);
  }
}
