/*
 * Supplies the videos of one category and tag to a paged list, first from a stored snapshot and
 * then from the service. The first load tries the snapshot; any later load, or a first one that
 * finds none, asks the service. A first page from the service restarts the count of batches and is
 * stored as the next snapshot. Topics page by the service's cursor, while other categories get
 * batches without one and end when nothing new comes.
 */
import { OfflineDataManager } from '@/core/reserved/offline_data_manager';
import { OtherAPI } from '@/core/services/api/api_other';
import { VideoAPI } from '@/core/services/api/api_video';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { HomeSnapshotCacheService } from '@/core/storage/home_snapshot_cache_service';
import type { LongVideoCategory, VideoModel } from '@/domain/models/video';
import { isObject, looseInt } from '@/domain/parse';
import { whyNot } from '@/kit/paged/answer_page';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';
import { allTags } from '../channel/card_rows';
import { videosOf } from '../widgets/videos_of';
import { Batches } from './batches';

/** Categories from here down stand for the topic of a channel. */
const firstTopic = -1000;

/**
 * The videos of one category. The list opens with what it showed last, if that is not long ago, and asks the service
 * behind it.
 */
export class VideoListController {
  readonly videos: PagedList<VideoModel>;
  private readonly key: string;
  private isOpening = true;
  private readonly batches = new Batches();

  constructor(
    private readonly category: LongVideoCategory,
    private readonly tag: string,
  ) {
    // Each pair of category and tag has its own snapshot. Category 5 without a chosen tag gives
    // `long_video_5_`.
    this.key = `long_video_${category.id}_${tag === allTags ? '' : tag}`;
    this.videos = new PagedList({ key: ({ id }) => id, load: (lastId) => this.load(lastId) });
  }

  private async load(lastId: number | undefined): Promise<PageAnswer<VideoModel, number>> {
    if (this.isOpening) {
      // Cleared before the wait, so that the refresh a stale snapshot starts goes to the service
      // and not to the snapshot again.
      this.isOpening = false;
      const kept = await this.openSnapshot();
      if (kept) return kept;
    }
    const { code, data, error } = await this.ask(lastId ?? 0);
    if (code !== 1) {
      return { failure: whyNot('视频加载失败', error) };
    }
    const items = videosOf(data);
    const cursor = looseInt(data?.last_id) ?? 0;
    // Undefined marks a first page, also on a refresh. Only that page is stored, and nobody waits
    // for the storing, so it doesn't hold up the rows.
    if (lastId === undefined) {
      this.batches.begin();
      void this.keep(data?.list, cursor);
    }
    // Has to come after `begin`, which would otherwise forget these items, and before `next`,
    // which depends on whether any were new. One batch without news still gives a next page; a
    // second in a row ends the list.
    this.batches.take(items);
    return { items, next: this.isTopic ? cursor : this.batches.next };
  }

  private get isTopic(): boolean {
    return this.category.id <= firstTopic;
  }

  private ask(lastId: number) {
    const { id } = this.category;
    if (!this.isTopic) return VideoAPI.getList(id);
    // Topic ids are negative thousands: -3000 is sent as topic 3.
    return OtherAPI.getTopicVideo(-Math.round(id / 1000), lastId, this.tag === allTags ? '' : this.tag);
  }

  /**
   * A failed read counts like a missing or empty snapshot, and the load goes on to the service.
   * The time is recorded for hits and misses alike.
   */
  private async openSnapshot(): Promise<PageAnswer<VideoModel, number> | undefined> {
    const began = performance.now();
    const snapshot = await HomeSnapshotCacheService.getVideoListSnapshot(this.key).catch(() => undefined);
    const isHit = snapshot !== undefined && snapshot.items.length > 0;
    PerformanceMonitorService.instance.recordCustomMetric(
      'home_snapshot_apply',
      performance.now() - began,
      {
        key: this.key,
        snapshotHit: isHit,
        networkRefreshStarted: !snapshot?.isFresh,
        ...(isHit && { snapshotFresh: snapshot.isFresh, snapshotItemCount: snapshot.items.length }),
      },
      'ms',
    );
    if (!isHit) return undefined;
    // Once the rows stand there.
    if (!snapshot.isFresh) setTimeout(() => void this.videos.refresh());
    // For a plain category the 1 only says that there is more; `ask` doesn't send it.
    return { items: videosOf({ list: snapshot.items }), next: this.isTopic ? snapshot.lastId : 1 };
  }

  /**
   * Storing is a convenience, so failures are swallowed. Entries that aren't objects are dropped
   * first, and only positive category ids also go to the offline cache.
   */
  private async keep(list: unknown, lastId: number): Promise<void> {
    const rows = Array.isArray(list) ? list.filter(isObject) : [];
    await HomeSnapshotCacheService.saveVideoListSnapshot(this.key, rows, lastId).catch(() => {});
    const { id } = this.category;
    if (id > 0) await OfflineDataManager.cacheVideoList(`category_${id}`, rows).catch(() => {});
  }
}
