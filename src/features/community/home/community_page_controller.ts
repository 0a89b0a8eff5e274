/*
 * Holds the tabs of the community page and the position among them, starts on the hot board, and
 * has the repository preload the boards beside the open tab. The first preload waits for a timer;
 * later ones come from settle, which turns movements of the position into finished tab changes.
 */
import { CatalogCache } from '@/core/globals/catalog_cache';
import { HapticService } from '@/core/services/device/haptic_service';
import { BasePageController } from '@/core/state/base_page_controller';
import { hotBoard, ThreadListRepository } from '@/data/repositories/thread_list_repository';
import { isNovelCategory } from '@/domain/models/novel';
import { TabPosition } from '@/kit/tabs/tab_position';
import { communityTabs, discoverFeed } from './community_tabs';

const preloadAfter = 500;

/** Opens on the hot posts and loads what stands beside the open tab ahead of time. */
export class CommunityPageController extends BasePageController<object> {
  readonly pageName = 'community';
  readonly tabs = communityTabs(CatalogCache.communityCategorys);
  readonly position = new TabPosition(this.tabs.findIndex(({ id }) => id === hotBoard));
  private settled = this.position.index.value;

  constructor() {
    super({});
    // settled is read when the timer fires, so a change of tab within the first 500 ms is taken
    // into account.
    const timer = setTimeout(() => this.preload(this.settled - 1, this.settled + 1), preloadAfter);
    this.subscriptions.push(
      () => clearTimeout(timer),
      this.position.subscribe(() => this.settle()),
    );
  }

  /** Leads to posts that nobody has chosen for the viewer yet. */
  readonly lookAround = (): void => this.position.go(this.tabs.findIndex(({ id }) => id === discoverFeed));

  override dispose(): void {
    this.position.dispose();
    super.dispose();
  }

  private settle(): void {
    const index = this.position.index.value;
    const tab = this.tabs[index];
    // During a swipe the value is a fraction, such as 2.4, and nothing happens until it equals the
    // index. Swiping back to the settled tab is no change, so it is neither tracked nor felt.
    if (!tab || this.position.value !== index || index === this.settled) return;
    this.settled = index;
    this.trackEvent('tab_change', { tab_index: index, tab_name: tab.name });
    HapticService.selectionClick();
    this.preload(index + 1, index - 1);
  }

  private preload(...places: number[]): void {
    // Beside the first or last tab a place has no entry, and the empty array makes flatMap drop
    // it. Tabs without a positive id and novel boards are not preloaded here.
    const boards = places
      .flatMap((place) => this.tabs[place] ?? [])
      .filter((tab) => tab.id > 0 && !isNovelCategory(tab));
    ThreadListRepository.instance.preload(...boards.map(({ id }) => id));
  }
}
