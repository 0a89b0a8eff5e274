import { PictureLoader } from '@/core/foundation/picture_loader';
import { coverPath, pictureSource } from '@/core/foundation/picture_source';
import { ServerConfig } from '@/core/globals/server_config';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { Store } from '@/core/state/notifier';
import type { ShortVideoAd } from '@/domain/models/ad';
import { VideoModel } from '@/domain/models/video';
import type { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import type { PictureCache } from '@/platform/contract/pictures';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { FilmColumn } from '@/shared/player/column/film_column';
import { FilmController } from '@/shared/player/column/film_controller';
import { type FeedItem, withAds } from './feed_items';
import type { ListedVideo } from './feed_sources';

interface FeedState {
  items: readonly FeedItem[];
  index: number;
}

/** More is asked for while so many are left. */
const loadAhead = 5;
/** What the network did not bring is asked for again, each time after a longer pause. */
const pauses = { first: 2_000, longest: 30_000 };

/** A column of full-screen videos: which one is on, which ones are ready, and what comes after them. */
export class FeedController extends Store<FeedState> {
  private readonly films = new Map<string, FilmController>();
  readonly column = new FilmColumn({
    at: (index) => this.controllerAt(index),
    lookAhead: (index) => this.lookAhead(index),
  });
  private ads: readonly ShortVideoAd[] = [];
  private refreshes = -1;
  private listed = 0;
  private isVisible = false;
  private load: ReturnType<typeof setTimeout> | undefined;
  private pause = pauses.first;
  private readonly stopList: () => void;

  constructor(readonly list: PagedList<ListedVideo>) {
    super({ items: [], index: 0 });
    this.stopList = list.subscribe(() => this.takeList());
    this.takeList();
  }

  /** That of an item; its film remembers where it was for as long as the feed stands. */
  controllerOf(item: FeedItem): FilmController {
    let film = this.films.get(item.key);
    if (!film) {
      film =
        item.kind === 'ad'
          ? new FilmController({ hash: videoOf(item).hash }, { hasPauseAd: false })
          : new FilmController(item.video);
      this.films.set(item.key, film);
    }
    return film;
  }

  choose(index: number): void {
    if (index === this.state.index || !this.state.items[index]) return;
    this.set({ index });
    this.column.choose(index);
    this.loadMore();
  }

  /** Pauses the film that is on, or lets it go on. */
  toggle(): void {
    this.column.chosen?.toggle();
  }

  seekBy(seconds: number): void {
    this.column.chosen?.seekBy(seconds);
  }

  /** Starts over at the top with new videos. Where some are shown already, a failure has no other place. */
  async refresh(): Promise<void> {
    await this.list.refresh();
    const { failure, items } = this.list.state;
    if (failure !== undefined && items.length > 0) ToastService.error(failure);
  }

  /** Whoever comes back goes on where they were, unless nothing was there. What stands in its place stays meanwhile. */
  readonly lookAgain = (): void => {
    if (this.list.state.items.length === 0 && this.list.isStale) void this.list.refresh();
  };

  /** Also where the last pages brought nothing new. */
  async loadByHand(): Promise<void> {
    await this.list.loadMore();
    if (this.list.state.rests) ToastService.show('暂时没有更多视频');
  }

  /** A feed that nobody sees keeps its one film, standing still, and nothing else. */
  setVisible(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    this.column.setVisible(isVisible);
    if (isVisible) this.loadMore();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.column.end();
    clearTimeout(this.load);
    this.stopList();
    for (const film of this.films.values()) film.dispose();
    this.list.dispose();
    super.dispose();
  }

  private controllerAt(index: number): FilmController | undefined {
    const item = this.state.items[index];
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
      this.column.show(this.state.index);
    }
    clearTimeout(this.load);
    if (loading !== 'none') return;
    // A short page may leave the end near.
    if (failure === undefined) this.pause = 0;
    this.load = setTimeout(() => this.loadMore(), this.pause);
    this.pause = Math.min(Math.max(this.pause * 1.5, pauses.first), pauses.longest);
  }

  private loadMore(): void {
    const { items, index } = this.state;
    if (!this.isVisible) return;
    if (items.length === 0) {
      if (this.list.state.failure !== undefined) void this.list.renew();
    } else if (items.length - index <= loadAhead && !this.list.state.rests) void this.list.loadMore();
  }

  private lookAhead(index: number): void {
    const following = this.state.items.slice(index + 1, index + 5).filter(hasFilm);
    const [, second, ...later] = following;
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
