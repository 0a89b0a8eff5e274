import { Application } from '@/core/foundation/event_bus';
import { PullToRefreshPage, RefreshChannelTabsEvent, StopPlayLongVideoEvent } from '@/core/foundation/events';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { ChannelTabs } from '@/core/services/channel_tabs';
import { HapticService } from '@/core/services/device/haptic_service';
import { BasePageController } from '@/core/state/base_page_controller';
import { wait } from '@/core/utils/wait';
import type { LongVideoCategory } from '@/domain/models/video';
import { TabPosition } from '@/kit/tabs/tab_position';
import { phone } from '@/platform/phone';

interface LongVideoPageState {
  tabs: readonly LongVideoCategory[];
  /** Made anew when tabs come, go or change their order. */
  position: TabPosition;
}

/** The tab that stands open at the start: the service's first choice, or the rankings without one. */
const first = 1;

/** Between two tries to get the channels that a start went without. */
const [firstPause, longestPause] = [500, 30_000];

const hasChannels = (tabs: readonly LongVideoCategory[]): boolean => tabs.some(({ refChannelId }) => refChannelId > 0);

const sameOrder = (a: readonly LongVideoCategory[], b: readonly LongVideoCategory[]): boolean =>
  a.length === b.length && a.every(({ id }, at) => id === b[at]?.id);

/** Keeps the tabs in step with the service while the person stays where they are. */
export class LongVideoPageController extends BasePageController<LongVideoPageState> {
  readonly pageName = 'long_video';
  private isRefreshingTabs = false;
  private settled = first;
  /** Whoever has not chosen a tab yet is led to the first one, also when it comes late. */
  private hasChosen = false;
  private stopFollowing: () => void;

  constructor() {
    // A start without the network leaves the two fixed tabs.
    if (CatalogCache.longVideoCategorys.length === 0) CatalogCache.longVideoCategorys = ChannelTabs.compose([]);
    super({ tabs: CatalogCache.longVideoCategorys, position: new TabPosition(first) });
    this.stopFollowing = this.follow(this.state.position);
    this.subscriptions.push(
      Application.eventBus.on(RefreshChannelTabsEvent, () => void this.refreshChannelTabs()),
      phone.lifecycle.subscribe(() => {
        if (phone.lifecycle.value === 'resumed') void this.refreshChannelTabs();
      }),
    );
  }

  protected override async onInit(): Promise<void> {
    for (let pause = firstPause; !this.disposed && !hasChannels(this.state.tabs); ) {
      await this.refreshChannelTabs();
      await wait(pause);
      pause = Math.min(pause * 2, longestPause);
    }
  }

  /** A tap on the tab that is open refreshes its page. */
  readonly onTabTapped = (index: number, again: boolean): void => {
    this.hasChosen = true;
    if (again) Application.eventBus.fire(new PullToRefreshPage());
    this.trackButtonClick('tab_refresh', { tab_index: index });
    void this.refreshChannelTabs();
  };

  /** False when the channel has no tab. */
  readonly openChannelTab = (channelId: number): boolean => {
    const index = this.state.tabs.findIndex(({ refChannelId }) => refChannelId === channelId);
    if (index < 0) return false;
    this.state.position.go(index);
    HapticService.selectionClick();
    return true;
  };

  async refreshChannelTabs(): Promise<void> {
    if (this.isRefreshingTabs) return;
    this.isRefreshingTabs = true;
    const channels = await ChannelTabs.fetch().finally(() => {
      this.isRefreshingTabs = false;
    });
    if (!channels || this.disposed) return;
    const { tabs, position } = this.state;
    const merged = ChannelTabs.merge(tabs, channels);
    if (!merged) return;
    CatalogCache.longVideoCategorys = merged;
    if (sameOrder(tabs, merged)) return this.set({ tabs: merged });

    const open = tabs[position.index.value]?.id;
    const place = merged.findIndex(({ id }) => id === open);
    this.stopFollowing();
    this.settled = place < 0 || (!this.hasChosen && !hasChannels(tabs)) ? first : place;
    const moved = new TabPosition(this.settled);
    this.stopFollowing = this.follow(moved);
    this.set({ tabs: merged, position: moved });
    position.dispose();
  }

  override dispose(): void {
    this.stopFollowing();
    this.state.position.dispose();
    super.dispose();
  }

  /** Notices when the tabs have come to rest on another one. */
  private follow(position: TabPosition): () => void {
    return position.subscribe(() => {
      const index = position.index.value;
      if (position.value !== index || index === this.settled) return;
      this.settled = index;
      this.hasChosen = true;
      Application.eventBus.fire(new StopPlayLongVideoEvent());
      this.trackEvent('tab_switch', { tab_index: index, tab_name: this.state.tabs[index]?.tabName ?? '' });
      void this.refreshChannelTabs();
    });
  }
}
