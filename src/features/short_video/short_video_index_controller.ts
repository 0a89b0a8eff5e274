import { Application } from '@/core/foundation/event_bus';
import { PullToRefreshPage } from '@/core/foundation/events';
import { navigator } from '@/core/router/navigator';
import { HapticService } from '@/core/services/device/haptic_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BasePageController } from '@/core/state/base_page_controller';
import type { ValueNotifier } from '@/core/state/notifier';
import { TabPosition } from '@/kit/tabs/tab_position';
import { FeedController } from './feed/feed_controller';
import { feedSources } from './feed/feed_sources';
import { HotList } from './hot/hot_list';

export const shortVideoTabs = [{ label: '热榜' }, { label: '关注' }, { label: '推荐' }] as const;
export const ShortVideoTab = { hot: 0, followed: 1, recommended: 2 } as const;

/** The short-video home: what is hot, what the viewer follows, and what the service recommends. */
export class ShortVideoIndexController extends BasePageController<object> {
  readonly pageName = 'short_video_index';
  readonly at = new TabPosition(ShortVideoTab.recommended);
  readonly hot = new HotList();
  readonly followed = new FeedController(feedSources.followed());
  readonly recommended = new FeedController(feedSources.recommended());

  /** Others use the same event for their lists: only the page in sight loads anew. */
  constructor(private readonly isVisible: ValueNotifier<boolean>) {
    super({});
  }

  protected override async onInit(): Promise<void> {
    this.trackPageView();
    this.subscriptions.push(
      Application.eventBus.on(PullToRefreshPage, () => this.refresh()),
      // Only when the tab is opened: whoever comes back from a page goes on where they were.
      this.at.index.subscribe(() => {
        if (this.at.index.value === ShortVideoTab.followed && this.followed.list.isStale) void this.followed.refresh();
      }),
    );
  }

  /** A tap on the tab that is on loads it anew. */
  tapTab(index: number, again: boolean): void {
    HapticService.selectionClick();
    if (again) Application.eventBus.fire(new PullToRefreshPage());
    this.trackButtonClick('tab_click', { tab_index: index, tab_name: shortVideoTabs[index]?.label });
  }

  openUpload(): void {
    if (UserSessionService.checkLogin(() => this.openUpload())) void navigator.push('/upload/selectvideo');
  }

  override dispose(): void {
    this.hot.dispose();
    this.followed.dispose();
    this.recommended.dispose();
    super.dispose();
  }

  private refresh(): void {
    if (!this.isVisible.value) return;
    const chosen = this.at.index.value;
    if (chosen === ShortVideoTab.hot) void this.hot.refresh();
    else void (chosen === ShortVideoTab.followed ? this.followed : this.recommended).refresh();
  }
}
