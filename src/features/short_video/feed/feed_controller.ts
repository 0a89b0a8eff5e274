import { PictureLoader } from '@/core/foundation/picture_loader';
import { coverPath, pictureSource } from '@/core/foundation/picture_source';
import { ServerConfig } from '@/core/globals/server_config';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { OfflineModeService } from '@/core/services/offline_mode_service';
import { Store } from '@/core/state/notifier';
import type { ShortVideoAd } from '@/domain/models/ad';
import { VideoModel } from '@/domain/models/video';
import type { PictureCache } from '@/platform/contract/pictures';
import type { PagedList } from '@/shared/paged/paged_list';
import { ProfilePrivilegeHelper } from '@/shared/utils/profile_privilege_helper';
import { FilmController } from '../film/film_controller';
import { type FeedItem, withAds } from './feed_items';
import type { ListedVideo } from './feed_sources';

interface FeedState {
  items: readonly FeedItem[];
  index: number;
}

/** More is asked for while so many are left. */
const loadAhead = 5;
const nextLoad = 3_000;
/** Nothing is prepared or let go of while a swipe is on its way. */
const afterSwipe = 260;
const longestWait = 1_500;

let feeds = 0;

/** A column of full-screen videos: which one is on, which ones are ready, and what comes after them. */
export class FeedController extends Store<FeedState> {
  private readonly scope = `short_video_feed_${++feeds}`;
  private readonly films = new Map<string, FilmController>();
  private ads: readonly ShortVideoAd[] = [];
  private refreshes = -1;
  private listed = 0;
  private isVisible = false;
  private swipe: ReturnType<typeof setTimeout> | undefined;
  private load: ReturnType<typeof setTimeout> | undefined;
  private stopWaiting: (() => void) | undefined;
  private readonly subscriptions: (() => void)[];

  constructor(readonly list: PagedList<ListedVideo>) {
    super({ items: [], index: 0 });
    const network = OfflineModeService.instance;
    this.subscriptions = [
      list.subscribe(() => this.takeList()),
      network.subscribe(() => {
        const { items, failure } = list.state;
        if (network.status === 'online' && items.length === 0 && failure !== undefined) void list.refresh();
      }),
    ];
    this.takeList();
  }

  /** That of an item; its film remembers where it was for as long as the feed stands. */
  controllerOf(item: FeedItem): FilmController {
    let film = this.films.get(item.key);
    if (!film) {
      film = new FilmController(videoOf(item), item.kind === 'ad');
      this.films.set(item.key, film);
    }
    return film;
  }

  choose(index: number): void {
    if (index === this.state.index || !this.state.items[index]) return;
    this.chosen?.leave();
    this.set({ index });
    this.chosen?.setActive(this.isVisible);
    this.keepReady();
    this.loadMore();
  }

  /** Pauses the film that is on, or lets it go on. */
  toggle(): void {
    this.chosen?.toggle();
  }

  /** Starts over at the top with new videos. */
  refresh(): Promise<boolean> {
    return this.list.refresh();
  }

  /** A feed that nobody sees keeps its one film, standing still, and nothing else. */
  setVisible(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    SmartVideoPreloadService.instance.setScopeVisible(this.scope, isVisible);
    VideoSegmentPreloader.instance.setScopeVisible(this.scope, isVisible);
    this.chosen?.setActive(isVisible);
    this.keepReady();
    if (isVisible) this.loadMore();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.setVisible(false);
    clearTimeout(this.swipe);
    clearTimeout(this.load);
    this.stopWaiting?.();
    for (const stop of this.subscriptions) stop();
    for (const film of this.films.values()) film.dispose();
    this.list.dispose();
    super.dispose();
  }

  private get chosen(): FilmController | undefined {
    const item = this.state.items[this.state.index];
    return item && hasFilm(item) ? this.controllerOf(item) : undefined;
  }

  private takeList(): void {
    const { items, failure, loading } = this.list.state;
    const isNew = this.list.refreshes !== this.refreshes;
    if (isNew) {
      this.refreshes = this.list.refreshes;
      // An advertisement list that changes later must not move what has been seen.
      this.ads = ServerConfig.appConfig.short_video_ads;
      for (const film of this.films.values()) film.dispose();
      this.films.clear();
    }
    if (isNew || items.length !== this.listed) {
      this.listed = items.length;
      this.set({ items: withAds(items, this.ads), index: isNew ? 0 : this.state.index });
      this.chosen?.setActive(this.isVisible);
      this.keepReady();
    }
    clearTimeout(this.load);
    // A short page may leave the end near; what the network did not bring is asked for again.
    if (loading === 'none') this.load = setTimeout(() => this.loadMore(), failure === undefined ? 0 : nextLoad);
  }

  private loadMore(): void {
    const { items, index } = this.state;
    if (this.isVisible && items.length > 0 && items.length - index <= loadAhead) void this.list.loadMore();
  }

  /** Once the swipe is over: the neighbours are ready, everything further away has let go of its player. */
  private keepReady(): void {
    clearTimeout(this.swipe);
    this.stopWaiting?.();
    // Whoever flicks through many never rests: the players left behind would gather.
    this.releaseBeyond(2);
    this.swipe = setTimeout(() => {
      this.releaseBeyond(this.isVisible ? 1 : 0);
      if (this.isVisible) this.afterChosen(() => this.prepareNext());
    }, afterSwipe);
  }

  /** Only films at most so many places from the chosen one keep their players. */
  private releaseBeyond(distance: number): void {
    const { items, index } = this.state;
    const kept = new Set(items.slice(Math.max(0, index - distance), index + distance + 1).map(({ key }) => key));
    for (const [key, film] of this.films) if (!kept.has(key)) film.release();
  }

  /** The film that is on comes first: the others wait for its first picture, though not for ever. */
  private afterChosen(act: () => void): void {
    const film = this.chosen?.film;
    if (!film || film.state.isShown) {
      act();
      return;
    }
    const go = () => {
      this.stopWaiting?.();
      act();
    };
    const timer = setTimeout(go, longestWait);
    const stop = film.subscribe(() => film.state.isShown && go());
    this.stopWaiting = () => {
      clearTimeout(timer);
      stop();
    };
  }

  private prepareNext(): void {
    const { items, index } = this.state;
    const following = items.slice(index + 1, index + 5).filter(hasFilm);
    const before = items[index - 1];
    const [next, second, ...later] = following;
    if (next) void this.controllerOf(next).film.prepare();
    if (before && hasFilm(before)) void this.controllerOf(before).film.prepare();
    if (second) void VideoSegmentPreloader.instance.preloadSegment(videoOf(second).hash);
    for (const item of later) SmartVideoPreloadService.instance.addPreload(videoOf(item).hash);
    for (const item of following) {
      const { image, ext_info } = videoOf(item);
      warm(coverPath(image, 2));
      warm(ProfilePrivilegeHelper.avatarUrlForUserId(ext_info.user_id), 'avatar');
    }
  }
}

function warm(path: string, cache?: PictureCache): void {
  const source = pictureSource(path, cache);
  if (source) void PictureLoader.load(source).catch(() => {});
}

/** A video, or an advertisement that is one. */
export const hasFilm = (item: FeedItem): boolean => item.kind === 'video' || item.ad.ext_info.video_hash !== '';

function videoOf(item: FeedItem): VideoModel {
  if (item.kind === 'video') return item.video;
  const { video_hash, cover_url } = item.ad.ext_info;
  return VideoModel.of({ hash: video_hash, image: cover_url, title: item.ad.name });
}
