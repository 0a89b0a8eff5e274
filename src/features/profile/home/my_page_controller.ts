/*
 * Holds the state behind the profile page and does its refreshing. On start it subscribes to
 * avatar changes and decides, once for as long as the module lives, whether to ask for a phone
 * number; the page shows the dialog and lowers the flag. Taps on the tools title are counted in
 * the same state, and the caller learns from the return value when to open the mode page.
 */
import { Application } from '@/core/foundation/event_bus';
import { UpdateAvatarEvent } from '@/core/foundation/events';
import { HapticService } from '@/core/services/device/haptic_service';
import { UnreadCountService } from '@/core/services/unread_count_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { BasePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import { appLog } from '@/core/utils/log_service';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';

interface ProfilePageState {
  /** The last tap on the title of the tools that counted, in ms; 0 for none. */
  modeBtnLastTap: number;
  /**
   * Stays between 0 and 4, because the fifth tap writes 0 instead of 5.
   */
  modeBtnTapCount: number;
  /** Raised when the person has another avatar. */
  avatars: number;
  asksForPhone: boolean;
}

const tapsForMode = 5;
const longestPause = 2000;

/**
 * Kept outside the class so that a page opened a second time does not ask again.
 */
let isPhoneCheckDue = true;

export class ProfilePageController extends BasePageController<ProfilePageState> {
  readonly pageName = 'profile';

  constructor() {
    super({ modeBtnLastTap: 0, modeBtnTapCount: 0, avatars: 0, asksForPhone: false });
  }

  protected override async onInit(): Promise<void> {
    this.trackPageView();
    this.subscriptions.push(
      Application.eventBus.on(UpdateAvatarEvent, () => {
        appLog('收到订阅事件：UpdateAvatarEvent');
        this.set({ avatars: this.state.avatars + 1 });
      }),
    );
    if (!isPhoneCheckDue) return;
    // Spent before the user is looked at: whoever is signed out at this moment is not asked by a
    // later page either.
    isPhoneCheckDue = false;
    const { isLogin, user } = BlocObj.user.state;
    // The strict comparison with '' leaves out a user that has not been loaded, whose phone would
    // be undefined.
    if (isLogin && user?.phone === '' && user.vip_level === 0) this.set({ asksForPhone: true });
  }

  refresh = async (): Promise<void> => {
    const isLogin = BlocObj.user.isLogin;
    // Signed out, the second item is plain false, which Promise.all accepts as done. A failure of
    // either request rejects the whole refresh.
    await Promise.all([UserSessionService.refreshUserInfo(), isLogin && UnreadCountService.updateUnReadMessageCount()]);
  };

  /**
   * An arrow property, since the page hands it over without its object. Pulls alone are tracked;
   * the refresh on coming into view goes past this method.
   */
  onRefresh = (): Promise<void> => {
    this.trackEvent('refresh_user_info');
    return this.refresh();
  };

  /** True when this tap completes the run that opens the content modes. */
  handleModeTap(): boolean {
    const now = phone.now();
    const { modeBtnLastTap, modeBtnTapCount } = this.state;
    // A pause of exactly 2000 ms still continues the run; 2001 ms begins a new one at 1.
    const count = now - modeBtnLastTap > longestPause ? 1 : modeBtnTapCount + 1;
    if (count === tapsForMode) {
      this.set({ modeBtnTapCount: 0, modeBtnLastTap: 0 });
      HapticService.mediumImpact();
      this.trackButtonClick('enter_mode_switch');
      return true;
    }
    this.set({ modeBtnTapCount: count, modeBtnLastTap: now });
    HapticService.lightImpact();
    // After the third tap this says that 2 more are needed.
    ToastService.show(`再点击${tapsForMode - count}次进入模式切换`);
    return false;
  }
}
