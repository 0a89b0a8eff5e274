import { DeferredTaskManager } from '@/core/foundation/deferred_task_manager';
import { Application } from '@/core/foundation/event_bus';
import {
  AiDramaRefreshEvent,
  BottomNavTo,
  LiveBackEvent,
  LiveIframePointerBlockEvent,
  LiveTabVisibilityEvent,
  PullToRefreshPage,
  StopPlayLongVideoEvent,
} from '@/core/foundation/events';
import { KxImagePreloader } from '@/core/foundation/kx_image_preloader';
import { homeTabs, isHomeTab, Tab } from '@/core/router/home_tabs';
import type { Entry } from '@/core/router/navigator';
import { AnnouncementService } from '@/core/services/advertising/announcement_service';
import { HapticService } from '@/core/services/device/haptic_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BasePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import { appLog } from '@/core/utils/log_service';
import { pickAny } from '@/core/utils/pick';
import { wait } from '@/core/utils/wait';
import type { Ad, SplashAd } from '@/domain/models/ad';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { adsAt } from '@/shared/advertising/ads_at';
import { openPlainTarget } from '@/shared/advertising/jumps';
import { SystemNoticeDialog } from '@/shared/notices/system_notice_dialog';
import { DialogUtils } from '@/shared/update/dialog_utils';
import { AdDialog } from './ad_dialog';

export interface HomeArguments {
  tabIndex?: unknown;
  /** The page that it names opens above the shell. */
  splashAd?: SplashAd;
  /** True leaves out what opens by itself. */
  skipHomeOverlays?: unknown;
}

interface HomePageState {
  currentIndex: Tab;
  /** When the back gesture was last used here. */
  lastCloseAppTime: number | undefined;
  isBottomNavVisible: boolean;
}

const backTwiceWithin = 1000;
/** The start that led here has just been told of the newest version. */
const configFreshFor = 60_000;
/** How long the shell is on its way in. */
const arrives = 350;
/** How long something that opens by itself waits to learn whether something else comes first. */
const longestWait = 3000;

export class HomePageController extends BasePageController<HomePageState> {
  readonly pageName = 'home';
  /** What the live application has said last. Its rooms need the whole screen; other tabs keep the bar. */
  private isLiveLarge = false;
  private update: ReturnType<typeof DialogUtils.checkUpdate> | undefined;

  constructor(
    private readonly entry: Entry,
    private readonly args: HomeArguments = {},
  ) {
    super({ currentIndex: Tab.longVideo, lastCloseAppTime: undefined, isBottomNavVisible: true });
  }

  private get isThere(): boolean {
    return !this.disposed && this.entry.isOpen;
  }

  protected override async onInit(): Promise<void> {
    this.trackPageView();
    this.update = DialogUtils.checkUpdate(configFreshFor);
    const timer = setTimeout(() => void DeferredTaskManager.instance.executeAll(), 300);
    this.subscriptions.push(
      () => clearTimeout(timer),
      Application.eventBus.on(BottomNavTo, ({ tabIndex }) => this.navigateToPage(tabIndex)),
      Application.eventBus.on(LiveTabVisibilityEvent, ({ visible }) => {
        this.isLiveLarge = !visible;
        this.set({ lastCloseAppTime: undefined });
        this.show(this.state.currentIndex);
      }),
    );
    this.handleArguments(this.args);
  }

  private handleArguments({ tabIndex, splashAd, skipHomeOverlays }: HomeArguments): void {
    if (isHomeTab(tabIndex)) this.navigateToPage(tabIndex);
    if (splashAd) void openPlainTarget(splashAd.target_url, '广告');
    if (skipHomeOverlays === true) return;
    void this.showOverlays();
  }

  /** An index that names no tab is ignored. */
  navigateToPage(index: number): void {
    if (!isHomeTab(index)) return;
    this.show(index);
    this.trackEvent('tab_switch', { tab_index: index });
  }

  private show(index: Tab): void {
    this.set({ currentIndex: index, isBottomNavVisible: index !== Tab.live || !this.isLiveLarge });
  }

  onTabTapped(index: Tab): void {
    HapticService.selectionClick();
    const again = index === this.state.currentIndex;
    if (again && (index === Tab.longVideo || index === Tab.shortVideo)) this.refresh(index, new PullToRefreshPage());
    else if (again && index === Tab.drama) this.refresh(index, new AiDramaRefreshEvent());
    // The page itself asks whenever it comes into sight.
    else if (again && index === Tab.profile) {
      void UserSessionService.refreshUserInfo().catch(() => {});
      if (BlocObj.user.isLogin) void UnreadCountService.updateUnReadMessageCount().catch(() => {});
    }
    Application.eventBus.fire(new StopPlayLongVideoEvent());
    this.navigateToPage(index);
    this.trackButtonClick('tab_click', { tab_index: index, tab_name: homeTabs[index].label });
  }

  private refresh(index: Tab, event: object): void {
    Application.eventBus.fire(event);
    this.trackButtonClick('tab_refresh', { tab_index: index });
  }

  /** True when it left the client; the first time it only says how. */
  handleBackPress(): boolean {
    const now = phone.now();
    const { lastCloseAppTime } = this.state;
    // The clock may have been set back meanwhile.
    if (lastCloseAppTime === undefined || Math.abs(now - lastCloseAppTime) > backTwiceWithin) {
      this.set({ lastCloseAppTime: now });
      // Whoever is in a live room leaves that first.
      if (this.state.isBottomNavVisible) ToastService.show('再按一次退出');
      else Application.eventBus.fire(new LiveBackEvent());
      return false;
    }
    phone.exit();
    return true;
  }

  /**
   * What opens by itself, one after the other and never over something else: the system's notices, then one
   * advertisement. Notices that take longer come after it.
   */
  private async showOverlays(): Promise<void> {
    const due = adsAt('popup');
    appLog(`[HomePageController] 弹窗广告: ${due.length}`);
    const ad = pickAny(due);
    // Its picture comes while the home slides in.
    if (ad) KxImagePreloader.preload(ad.image_url);
    const notices = this.loadNotices();
    const [areKnown, found] = await Promise.all([
      Promise.race([notices.then(() => true), wait(longestWait).then(() => false)]),
      Promise.race([this.update, wait(longestWait)]),
      wait(arrives),
    ]);
    // Nobody goes on without it.
    if (found === 'newer') return;
    if (areKnown) await this.showNotices();
    if (ad) await this.showPopupAd(ad);
    if (areKnown) return;
    await notices;
    await this.showNotices();
  }

  private async showPopupAd(ad: Ad): Promise<void> {
    await this.uncovered();
    if (!this.isThere) return;
    Application.eventBus.fire(new LiveIframePointerBlockEvent());
    await AdDialog.show(ad);
    Application.eventBus.fire(new LiveIframePointerBlockEvent());
  }

  /** Resolves when nothing lies over the shell, neither a page that somebody has gone on to nor a question. */
  private uncovered(): Promise<void> {
    const { isCurrent } = this.entry;
    return new Promise((resolve) => {
      const look = () => {
        if (!isCurrent.value) return;
        stop();
        resolve();
      };
      const stop = isCurrent.subscribe(look);
      look();
    });
  }

  private async loadNotices(): Promise<void> {
    const service = AnnouncementService.instance;
    try {
      await service.init();
      if (!service.hasData) await service.fetchAnnouncements({ force: true });
    } catch (error) {
      appLog(`[HomePageController] 系统公告加载失败: ${error}`);
    }
  }

  private async showNotices(): Promise<void> {
    try {
      if (AnnouncementService.instance.getSystemPopupAnnouncements().length === 0) return;
      await this.uncovered();
      if (!this.isThere) return;
      await SystemNoticeDialog.showIfAvailable();
      appLog('[HomePageController] 系统公告显示完成');
    } catch (error) {
      appLog(`[HomePageController] 系统公告显示失败: ${error}`);
    }
  }
}
